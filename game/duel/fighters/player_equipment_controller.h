#pragma once
#include "game/duel/fighters/equipment_controller.h"

namespace game {

class EquipmentAttribute;

// Dresses and arms a character as the player wants it, also when he changes it.
class PlayerEquipmentController : public EquipmentController {
    REFLECTED(PlayerEquipmentController, EquipmentController)
    static void Describe(Fields<PlayerEquipmentController>& fields);

protected:
    void OnEnable() override;
    int32_t GetEquippedItemId(const Type& slot) const override;
    const Type& GetWeaponSlot() const override;

private:
    void EquipmentChange(const EquipmentAttribute& slot, bool isPlayer);

    bool _isFake = false;  // it holds the weapon that is shown, which may be any of his
};

}  // namespace game
