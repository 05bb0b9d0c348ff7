/*
 * Puts hair and faces on a figure, with looks that come from a pool shared by the figures. Both
 * handlers take the same path: shift the items, switch off the old look, forget it, and await the
 * new one through PutOn. Switching a look off is what hands it back to the pool. A remembered look
 * may therefore have moved on to another figure, and IsWorn has to confirm it before a handler
 * switches it off.
 */
#include "game/figures/wardrobe/head_attribute_handlers.h"

#include "engine/animation/cloth.h"
#include "engine/base/register.h"
#include "engine/render/skinned_mesh_renderer.h"
#include "engine/space/rotation.h"
#include "game/core/attributes/reference_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/duel/fighters/unit.h"
#include "game/duel/view/xray_controller.h"
#include "game/items/equipment/equipments_manager.h"
#include "game/items/items_manager.h"
#include "game/items/look_attributes.h"
#include "game/services/assets/assets_manager.h"
#include "game/services/assets/contract_attributes.h"

namespace game {
REGISTER(HairInstance)
REGISTER(EarringsInstance)
REGISTER(HairAttributeHandler)
REGISTER(FaceAttributeHandler)

// What the item puts on, at the origin of the container. None for an item that puts nothing on.
static Task<SceneObjectInstance*> PutOn(AssetsManager& assets, const ItemData& item, SceneObject& container) {
    const auto* contract = item.GetAttribute<StaticsTag, SceneObjectContractAttribute>();
    if (!contract) co_return nullptr;
    assets.EnqueueContract(contract->Value());
    // The wait may take frames, and the container becomes the parent by which IsWorn later knows
    // the look.
    SceneObjectInstance* const look = co_await assets.GetAsset(contract->Value(), &container);
    if (!look) co_return nullptr;
    look->GetTransform().SetLocalPosition(vec3(0));
    look->GetTransform().SetLocalRotation(NoRotation);
    // One from the pool still follows the bones of the figure that wore it last.
    for (auto* mesh : look->GetObject().GetComponentsInChildren<SkinnedMeshRenderer>(Inactive::Include))
        mesh->FindBonesAbove();
    co_return look;
}

// A look goes back to the pool when its figure is hidden, and another figure may wear it by now.
static bool IsWorn(const SceneObjectInstance* look, const Ref<SceneObject>& container) {
    // The parent check is needed beside the pool flag: hair that went back and was taken by a
    // second figure is no longer pooled, yet hangs below the container of that figure.
    return look && !look->isPooled && look->GetObject().GetParent() == container.Get();
}

// ---- hair

void HairInstance::Describe(Fields<HairInstance>& fields) { FIELDS(_clothComponent, _skinnedMeshRenderer); }
// Hair without cloth has nothing to collide and is passed over.
void HairInstance::SetColliders(const Legacy::Unit& fighter) {
    if (_clothComponent) _clothComponent->colliders = fighter.GetValue<ParametersTag, ClothCollidersAttribute>();
}
void HairInstance::SetBlandShape(float weight) {
    if (_skinnedMeshRenderer) _skinnedMeshRenderer->SetBlendShape(0, weight);
}

HairAttributeHandler::HairAttributeHandler() : EquipmentAttributeHandler(TypeOf<HairAttribute>()) {}
void HairAttributeHandler::Describe(Fields<HairAttributeHandler>& fields) { FIELDS(_hairConteiner, _xrayController); }
// The chest handler waits on this before it shapes the hair, so it must give none until the hair
// hangs on this figure.
HairInstance* HairAttributeHandler::HairObject() const {
    return IsWorn(_hairObject.Get(), _hairConteiner) ? _hairObject.Get() : nullptr;
}

Task<> HairAttributeHandler::UpdateEquipment() {
    co_await EquipmentAttributeHandler::UpdateEquipment();
    // Switching it off calls OnDisable, which releases it. Without the check this could strip the
    // hair from another figure.
    if (HairObject()) _hairObject->GetObject().SetActive(false);
    // Cleared before the wait below, so that HairObject gives none while the new hair loads.
    _hairObject = nullptr;
    if (!_currentItemData) co_return;
    _hairObject = Cast<HairInstance>(co_await PutOn(*_assetsManager, *_currentItemData, *_hairConteiner));
    // Ends here for an item that puts nothing on, and for a look that is no HairInstance.
    if (!_hairObject) co_return;

    if (const auto* fighter = Cast<Legacy::Unit>(_attributable.GetObject())) _hairObject->SetColliders(*fighter);
    // This is the player's garment on every figure; the chest handler of the opponent sets that of his own later.
    const ItemData* chest = GetItems().GetItemData(_equipmentsManager->GetEquippedItemId(TypeOf<ChestAttribute>()));
    // The weight is set to 0 without a garment too, because hair from the pool may keep the one of
    // its last figure.
    _hairObject->SetBlandShape(chest ? chest->GetValue<StaticsTag, BlendShapeAttribute>() : 0);
    if (!_xrayController) _xrayController = GetCharacterComponent<Legacy::XrayController>();
    auto* mesh = _hairObject->GetObject().GetComponentInChildren<SkinnedMeshRenderer>(Inactive::Include);
    if (_xrayController && mesh) _xrayController->AddSkinnedMeshRenderer(*mesh);
}

// ---- the face

FaceAttributeHandler::FaceAttributeHandler() : EquipmentAttributeHandler(TypeOf<FaceAttribute>()) {}
void FaceAttributeHandler::Describe(Fields<FaceAttributeHandler>& fields) {
    FIELDS(_earringsConteiner, _skinnedMeshRenderer);
}

Task<> FaceAttributeHandler::UpdateEquipment() {
    co_await EquipmentAttributeHandler::UpdateEquipment();
    if (IsWorn(_earringsObject.Get(), _earringsConteiner)) _earringsObject->GetObject().SetActive(false);
    _earringsObject = nullptr;
    // One head carries the shapes of the faces, so the old one must go back to 0 or both would
    // mix. If the item is the same as before, its weight is set again below.
    if (_lastItemData) _skinnedMeshRenderer->SetBlendShape(_lastItemData->Id().Name(), 0);
    if (!_currentItemData) co_return;

    // Makes a list as long as the present one, filled with the one material: a head with three
    // materials gets it three times.
    if (const Ref<Material> material = _currentItemData->GetValue<StaticsTag, MaterialAttribute>())
        _skinnedMeshRenderer->SetSharedMaterials({_skinnedMeshRenderer->GetSharedMaterials().size(), material});
    if (const auto* weight = _currentItemData->GetAttribute<StaticsTag, BlendShapeAttribute>())
        _skinnedMeshRenderer->SetBlendShape(_currentItemData->Id().Name(), weight->Value());
    // Comes last, because loading may take frames and the face itself should change without
    // waiting for it.
    _earringsObject = Cast<EarringsInstance>(co_await PutOn(*_assetsManager, *_currentItemData, *_earringsConteiner));
}

}  // namespace game
