/*
 * Answers the base class with the player's own items, and fills the slots again whenever his
 * equipment changes while this component is enabled.
 */
#include "game/duel/fighters/player_equipment_controller.h"

#include "engine/base/register.h"
#include "game/items/equipment/equipments_manager.h"

namespace game {
REGISTER(PlayerEquipmentController)

void PlayerEquipmentController::Describe(Fields<PlayerEquipmentController>& fields) { FIELDS(_isFake); }

void PlayerEquipmentController::OnEnable() {
    WhileEnabled(GetEquipments().OnEquipmentChanged.Subscribe(
        [this](const EquipmentAttribute& slot, bool isPlayer) { EquipmentChange(slot, isPlayer); }));
}

void PlayerEquipmentController::EquipmentChange(const EquipmentAttribute& /*slot*/, bool isPlayer) {
    // The whole set is applied again, whichever slot has changed.
    if (isPlayer) SetEquipment();
}

int32_t PlayerEquipmentController::GetEquippedItemId(const Type& slot) const {
    return GetEquipments().GetEquippedItemId(slot);
}

const Type& PlayerEquipmentController::GetWeaponSlot() const {
    // The base asks for the item of this very slot, so the flag changes both the attribute that is
    // filled and the id that is put into it.
    return _isFake ? TypeOf<FakeWeaponAttribute>() : EquipmentController::GetWeaponSlot();
}

}  // namespace game
