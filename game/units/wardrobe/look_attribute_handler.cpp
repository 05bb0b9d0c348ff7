/*
 * Replaces the visible object of a slot. UpdateEquipment loads the asset of the shown item, takes
 * the old look off, puts the new one on and hands its visible meshes to the x-ray controller, if
 * there is one above.
 */
#include "game/units/wardrobe/look_attribute_handler.h"

#include "engine/base/register.h"
#include "engine/render/skinned_mesh_renderer.h"
#include "engine/scene/scene_object.h"
#include "game/core/tags.h"
#include "game/duel/view/xray_controller.h"
#include "game/items/items_config.h"
#include "game/services/assets/assets_manager.h"
#include "game/services/assets/contract_attributes.h"

namespace game {
REGISTER(LookAttributeHandler)

Task<> LookAttributeHandler::UpdateEquipment() {
    const ItemData* item = GetShownItem();
    // Without a look the same item is run through again.
    if (_look && item == _shownItem) co_return;
    Ref<SceneObjectInstance> look;
    // The last one is seen until the next one is there.
    if (const auto* asset = item ? item->GetAttribute<StaticsTag, SceneObjectContractAttribute>() : nullptr) {
        _assetsManager->EnqueueContract(asset->Value());
        look = co_await _assetsManager->GetAsset(asset->Value(), &GetObject());
    }
    // TakeOff destroys what _look holds, so the new look may be stored only afterwards.
    TakeOff();
    _look = look;
    _shownItem = item;
    PutOn();
    auto* xray = GetObject().GetComponentInParents<Legacy::XrayController>();
    if (!xray || !_look) co_return;
    // Comes after PutOn, which may set isHidden.
    for (auto* mesh : _look->GetObject().GetComponentsInChildren<SkinnedMeshRenderer>(Inactive::Include))
        if (!mesh->isHidden) xray->AddSkinnedMeshRenderer(*mesh);
}

void LookAttributeHandler::TakeOff() {
    if (_look) _look->GetObject().DestroyNow();
    _look = nullptr;
}

}  // namespace game
