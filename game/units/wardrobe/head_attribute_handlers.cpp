/*
 * Handles the looks of a head. Hair is an object of its own, put on by the base class, and its
 * handler passes a blend shape weight on to it. A face is a blend shape, and maybe a material, of
 * a mesh that stays; its handler remembers the shaped item to undo it at the next change.
 */
#include "game/units/wardrobe/head_attribute_handlers.h"

#include "engine/base/register.h"
#include "engine/render/skinned_mesh_renderer.h"
#include "game/core/reference_attributes.h"
#include "game/core/tags.h"
#include "game/core/uid_attribute.h"
#include "game/items/equipment_attributes.h"
#include "game/items/items_config.h"
#include "game/items/look_attributes.h"

namespace game {
REGISTER(HairInstance)
REGISTER(EarringsInstance)
REGISTER(HairAttributeHandler)
REGISTER(FaceAttributeHandler)

void HairInstance::Describe(Fields<HairInstance>& fields) {
    fields("_skinnedMeshRenderer", &HairInstance::_skinnedMeshRenderer);
}
void HairInstance::SetBlandShape(float weight) {
    if (_skinnedMeshRenderer) _skinnedMeshRenderer->SetBlendShape(0, weight);
}

HairAttributeHandler::HairAttributeHandler() : LookAttributeHandler(TypeOf<HairAttribute>()) {}

HairInstance* HairAttributeHandler::HairObject() const { return Cast<HairInstance>(_look.Get()); }

void HairAttributeHandler::SetBlandShape(float weight) {
    // Kept even without hair, so that PutOn can give it to the hair that comes next.
    _blendShape = weight;
    if (HairInstance* hair = HairObject()) hair->SetBlandShape(weight);
}

FaceAttributeHandler::FaceAttributeHandler() : LookAttributeHandler(TypeOf<FaceAttribute>()) {}
void FaceAttributeHandler::Describe(Fields<FaceAttributeHandler>& fields) {
    fields("_skinnedMeshRenderer", &FaceAttributeHandler::_skinnedMeshRenderer);
}

void FaceAttributeHandler::Shape(const ItemData* item, float weight) const {
    const auto* id = item ? item->GetAttribute<StaticsTag, UIDAttribute>() : nullptr;
    if (id) _skinnedMeshRenderer->SetBlendShape(id->Value().Name(), weight);
}

void FaceAttributeHandler::PutOn() {
    // The old shape goes to 0 before the new one is set; if both are the same item, its weight
    // still ends up right.
    Shape(std::exchange(_shapedItem, _currentItemData), 0);
    if (!_currentItemData) return;
    Shape(_currentItemData, _currentItemData->GetValue<StaticsTag, BlendShapeAttribute>());
    // Fills each material slot of the mesh with the one material: three slots get it three times.
    if (const Ref<Material> material = _currentItemData->GetValue<StaticsTag, MaterialAttribute>())
        _skinnedMeshRenderer->SetSharedMaterials(
            {_skinnedMeshRenderer->GetSharedMaterials().size(), Ref<Material>(material)});
}

}  // namespace game
