/*
 * Fills in the opponent's part of the dressing that the base class runs: the item ids come from
 * the enemy's equipment, and the full health from his profile.
 */
#include "game/duel/fighters/enemy_equipment_controller.h"

#include "engine/base/register.h"
#include "game/combat/combat_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/items/equipment/equipments_manager.h"
#include "game/progression/opponent_profiles/enemy_profile_manager.h"

namespace game {
REGISTER(EnemyEquipmentController)

void EnemyEquipmentController::ChangeCurrentWeapon(int32_t itemId) { SetSlot(TypeOf<MainWeaponAttribute>(), itemId); }

void EnemyEquipmentController::SetStartStats() {
    // The base has to go first, because it adds the unit's characteristics, and the profile's
    // health must be written over theirs.
    EquipmentController::SetStartStats();
    auto& health = GetUnit().GetOrAddAttribute<CharacteristicsTag, HealthAttribute>();
    const auto full = static_cast<float>(_enemyProfileManager->EnemyProfile().BasicHealth);
    health.SetMaxValue(full);
    health.SetValue(full);
}

int32_t EnemyEquipmentController::GetEquippedItemId(const Type& slot) const {
    return GetEquipments().GetEnemyEquippedItemId(slot);
}

}  // namespace game
