#pragma once
#include "game/duel/fighters/equipment_controller.h"

namespace game {

class EnemyProfileManager;

// Dresses and arms the opponent.
class EnemyEquipmentController : public EquipmentController {
    REFLECTED(EnemyEquipmentController, EquipmentController)
public:
    // Some frames later he holds it: then his DeviceAttribute has it, and it has an owner.
    void ChangeCurrentWeapon(int32_t itemId);

protected:
    void SetStartStats() override;
    int32_t GetEquippedItemId(const Type& slot) const override;

private:
    void Construct(Needs needs) { needs(_enemyProfileManager); }

    EnemyProfileManager* _enemyProfileManager = nullptr;
};

}  // namespace game
