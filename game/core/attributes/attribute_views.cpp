/*
 * Carries new values of a store's attributes to labels, renderers and derived views. On enabling,
 * each view lets its base settle the store, finds its attributes and subscribes to their value
 * events; when one is missing, it does nothing until it is enabled again. Only the text view also
 * shows the value that is already there.
 */
#include "game/core/attributes/attribute_views.h"

#include "engine/base/register.h"
#include "engine/render/skinned_mesh_renderer.h"
#include "engine/ui/label.h"
#include "game/core/attributes/numeric_attributes.h"
#include "game/core/attributes/reference_attributes.h"
#include "game/core/attributes/value_attributes.h"

namespace game {
REGISTER(AttributeView)
REGISTER(IntAttributeHandler)
REGISTER(StringAttributeHandler)
REGISTER(MaterialAttributeHandler)
REGISTER(MeshAttributeHandler)
REGISTER(SkinnedMeshAttributeHandler)

void AttributeView::Describe(Fields<AttributeView>& fields) { FIELDS(_tag); }

void IntAttributeHandler::OnEnable() {
    AttributeView::OnEnable();
    if (const auto* number = Find<IntAttribute>())
        WhileEnabled(number->OnValueChanged.Subscribe([this](int32_t value) { OnValueChangedHandler(value); }));
}

void StringAttributeHandler::Describe(Fields<StringAttributeHandler>& fields) { FIELDS(_text); }

void StringAttributeHandler::OnEnable() {
    AttributeView::OnEnable();
    const auto* string = Find<StringAttribute>();
    if (!string) return;
    if (_text) _text->SetText(string->Value());
    WhileEnabled(string->OnValueChanged.Subscribe([this](const std::string& text) { OnStringAttributeChanged(text); }));
}

void StringAttributeHandler::OnStringAttributeChanged(const std::string& text) {
    if (_text) _text->SetText(text);
}

void MaterialAttributeHandler::Describe(Fields<MaterialAttributeHandler>& fields) { FIELDS(_materialIndex); }

void MaterialAttributeHandler::OnEnable() {
    AttributeView::OnEnable();
    const auto* material = Find<MaterialAttribute>();
    const auto* renderer = Find<RendererAttribute>();
    if (!material || !renderer) return;
    // The renderer is copied here, so a later change of the RendererAttribute counts only after
    // the view is enabled again. The slot index is read at each change.
    WhileEnabled(material->OnValueChanged.Subscribe([this, shown = renderer->Value()](const Ref<Material>& value) {
        const size_t slot = static_cast<size_t>(_materialIndex);
        // A negative index has become a huge size_t and fails this test too. With two materials,
        // slots 0 and 1 are set, while 2 and -1 are ignored.
        if (shown && slot < shown->GetSharedMaterials().size()) shown->SetSharedMaterial(value.Get(), slot);
    }));
}

template <class TPart, class TRenderer>
void AttributeView::PassMeshes() {
    const auto* mesh = Find<MeshAttribute>();
    const auto* part = Find<TPart>();
    if (!mesh || !part) return;
    WhileEnabled(mesh->OnValueChanged.Subscribe([shown = part->Value()](const Ref<Mesh>& value) {
        // An object of another class casts to none, and the mesh is dropped.
        if (auto* renderer = Cast<TRenderer>(shown.GetObject())) renderer->SetMesh(value.Get());
    }));
}

void MeshAttributeHandler::OnEnable() {
    AttributeView::OnEnable();
    PassMeshes<MeshFilterAttribute, MeshRenderer>();
}

void SkinnedMeshAttributeHandler::OnEnable() {
    AttributeView::OnEnable();
    PassMeshes<SkinnedMeshRendererAttribute, SkinnedMeshRenderer>();
}

}  // namespace game
