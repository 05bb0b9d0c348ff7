/*
 * Keeps a drawn picture for each graphic and redraws it only when it is asked for after a change.
 * RequestDrawing marks the picture as stale; GetPicture then draws it and lets the effects on the
 * same object change it.
 */
#include "engine/ui/graphic.h"

#include "engine/base/register.h"
#include "engine/render/material.h"
#include "engine/render/texture.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/ui.h"

namespace engine {

REGISTER(UiComponent)
REGISTER(Graphic)
REGISTER(Effect)
REGISTER(Shadow)

void UiComponent::RequestLayout() {
    if (GetObject().IsActive()) Ui::Current().layout.Request(GetRect());
}

void Graphic::Describe(Fields<Graphic>& fields) {
    fields("color", &Graphic::_color);
    fields("catchesPointers", &Graphic::_catchesPointers);
    fields("material", &Graphic::_material);
}

void Graphic::SetColor(const Color& color) {
    if (color == _color) return;
    _color = color;
    RequestDrawing();
}
void Graphic::SetTint(const Color& tint) {
    if (tint == _tint) return;
    // Unlike the color, the tint leaves the stored picture valid, so only the Ui is told.
    _tint = tint;
    Ui::Current().MarkChanged();
}

void Graphic::RequestDrawing() {
    // Set for inactive objects too, so that a change made meanwhile shows up at the next
    // GetPicture.
    _isStale = true;
    if (GetObject().IsActive()) Ui::Current().MarkChanged();
}
void Graphic::OnMoved() { Ui::Current().MarkChanged(); }

const UiBatch& Graphic::GetPicture() const {
    if (_isStale) {
        _picture.Clear();
        Draw(_picture, GetRect().GetRect());
        // Effects build on each other in component order, each changing what the one before left.
        for (const auto& component : GetObject().GetComponents())
            if (component->IsActiveAndEnabled() && component->GetType().IsA(Effect::type))
                static_cast<const Effect&>(*component).Change(_picture);
        _isStale = false;
    }
    return _picture;
}

// ---- effects

void Effect::RequestDrawing() {
    for (const auto& component : GetObject().GetComponents())
        if (auto* graphic = Cast<Graphic>(component.get())) graphic->RequestDrawing();
}

void Shadow::Describe(Fields<Shadow>& fields) {
    fields("color", &Shadow::_color);
    fields("offset", &Shadow::_offset);
}
void Shadow::SetLook(const Color& color, glm::vec2 offset) {
    _color = color;
    _offset = offset;
    RequestDrawing();
}
void Shadow::Change(UiBatch& picture) const {
    const ColorBytes color(_color);
    UiBatch both;
    // The shifted copy goes in before the original. Its alpha is the product of both, so a vertex
    // at 128 with a shadow at 128 gets 64, and the shadow fades along with the picture.
    both.Append(picture, {}, [&](UiVertex vertex) {
        vertex.position += _offset;
        vertex.color = {color.r, color.g, color.b, uint8_t(vertex.color.a * color.a / 255)};
        return vertex;
    });
    both.Append(picture, {}, [](const UiVertex& vertex) { return vertex; });
    picture = std::move(both);
}

}  // namespace engine
