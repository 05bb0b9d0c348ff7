#include "engine/ui/rect_transform.h"

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/ui.h"

namespace engine {

REGISTER(RectTransform)
void Rect::Describe(Fields<Rect>& fields) { fields("min", &Rect::min)("max", &Rect::max); }
void RectTransform::Describe(Fields<RectTransform>& fields) {
    fields("anchorMin", &RectTransform::_anchorMin)("anchorMax", &RectTransform::_anchorMax);
    fields("pivot", &RectTransform::_pivot)("anchoredPosition", &RectTransform::_anchoredPosition);
    fields("size", &RectTransform::_sizeDelta);
}

RectTransform& RectTransform::Create(std::string name, SceneObject& parent) {
    return SceneObject::Create(std::move(name), &parent).ReplaceTransform<RectTransform>().Refresh();
}

RectTransform* RectTransform::GetParentRect() const { return Cast<RectTransform>(GetParent()); }

glm::vec2 RectTransform::GetParentSize() const {
    const RectTransform* parent = GetParentRect();
    return parent ? parent->_size : glm::vec2(0);
}

RectTransform& RectTransform::SetAnchors(glm::vec2 min, glm::vec2 max) {
    _anchorMin = min;
    _anchorMax = max;
    return Refresh();
}
RectTransform& RectTransform::SetPivot(glm::vec2 pivot) {
    _pivot = pivot;
    return Refresh();
}
RectTransform& RectTransform::SetAnchoredPosition(glm::vec2 position) {
    _anchoredPosition = position;
    return Refresh();
}
RectTransform& RectTransform::SetSizeDelta(glm::vec2 size) {
    _sizeDelta = size;
    return Refresh();
}
RectTransform& RectTransform::SetOffsets(glm::vec2 min, glm::vec2 max) {
    _sizeDelta = max - min;
    _anchoredPosition = min + _sizeDelta * _pivot;
    return Refresh();
}
RectTransform& RectTransform::Stretch(glm::vec4 margins) {
    _anchorMin = glm::vec2(0);
    _anchorMax = glm::vec2(1);
    return SetOffsets({margins.x, margins.y}, {-margins.z, -margins.w});
}

void RectTransform::SetSize(Axis axis, float size) {
    const int i = int(axis);
    _sizeDelta[i] = size - GetParentSize()[i] * (_anchorMax[i] - _anchorMin[i]);
    Refresh();
}

void RectTransform::SetInset(Axis axis, float distance, float size) {
    const int i = int(axis);
    const bool isVertical = axis == Axis::Vertical;
    _anchorMin[i] = _anchorMax[i] = isVertical ? 1 : 0;
    _sizeDelta[i] = size;
    _anchoredPosition[i] = isVertical ? -distance - size * (1 - _pivot[i]) : distance + size * _pivot[i];
    Refresh();
}

std::array<glm::vec3, 4> RectTransform::GetLocalCorners() const {
    const Rect rect = GetRect();
    return {{{rect.min, 0}, {rect.min.x, rect.max.y, 0}, {rect.max, 0}, {rect.max.x, rect.min.y, 0}}};
}
std::array<glm::vec3, 4> RectTransform::GetWorldCorners() const {
    std::array<glm::vec3, 4> corners = GetLocalCorners();
    for (glm::vec3& corner : corners) corner = ToWorld(corner);
    return corners;
}

glm::vec2 RectTransform::GetAnchorPoint(const RectTransform* parent) const {
    return parent ? parent->GetRect().min + parent->_size * glm::mix(_anchorMin, _anchorMax, _pivot) : glm::vec2(0);
}

void RectTransform::SetLocalPosition(const glm::vec3& position) {
    _anchoredPosition = glm::vec2(position) - GetAnchorPoint(GetParentRect());
    Transform::SetLocalPosition(position);
}

RectTransform& RectTransform::Refresh() {
    const RectTransform* parent = GetParentRect();
    const Rect before = _known;
    _size = (parent ? parent->_size : glm::vec2(0)) * (_anchorMax - _anchorMin) + _sizeDelta;
    _known = GetRect();
    Transform::SetLocalPosition({GetAnchorPoint(parent) + _anchoredPosition, _localPosition.z});
    if (_known == before) return *this;
    for (const auto& child : GetObject().GetChildren())
        if (auto* rect = Cast<RectTransform>(&child->GetTransform())) rect->Refresh();
    for (const auto& component : GetObject().GetComponents())
        if (component->IsActiveAndEnabled() && component->GetType().IsA(UiComponent::type))
            static_cast<UiComponent&>(*component).OnRectChanged();
    return *this;
}

void RectTransform::OnParentChanged() { Refresh(); }

void RectTransform::OnChildrenChanged() {
    Ui& ui = Ui::Current();
    ui.MarkChanged();
    ui.layout.Request(*this);
}

glm::vec2 RectTransform::ScreenToLocal(glm::vec2 screenPoint) const {
    const Canvas* canvas = Canvas::FindAbove(GetObject());
    if (!canvas) return glm::vec2(ToLocal({screenPoint, 0}));
    const glm::vec3 point = glm::inverse(canvas->GetRoot().GetToPixels(*this)) * glm::vec3(screenPoint, 1);
    return glm::vec2(point) / point.z;
}

glm::vec2 RectTransform::LocalToScreen(glm::vec2 point) const {
    const Canvas* canvas = Canvas::FindAbove(GetObject());
    if (!canvas) return glm::vec2(ToWorld({point, 0}));
    const glm::vec3 pixels = canvas->GetRoot().GetToPixels(*this) * glm::vec3(point, 1);
    return glm::vec2(pixels) / pixels.z;
}

}  // namespace engine
