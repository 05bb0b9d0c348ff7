/*
 * Turns a unit's death into loot. Kill finds the unit's data through the id in its UnitAttribute,
 * and SpawnLoot passes the reward to the loot factory with the place and rotation of the spawn
 * point.
 */
#include "game/samples/framework/spawning/unit_loot_handler.h"

#include "engine/base/register.h"
#include "game/figures/effects.h"
#include "game/figures/loot/loot_factory.h"
#include "game/items/equipment/units_manager.h"
#include "game/items/rewards/reward_attributes.h"
#include "game/services/factories/factories_manager.h"

namespace game {

REGISTER(UnitLootHandler)
void UnitLootHandler::Describe(Fields<UnitLootHandler>& fields) { FIELDS(_spawnPoint); }

void UnitLootHandler::Construct(Needs needs, FactoriesManager& factories) {
    needs(_unitsManager);
    _lootFactory = &factories.GetFactory<LootFactory>();
}

void UnitLootHandler::Kill() {
    // The data is kept for later deaths. A lookup that finds nothing is tried again at the next
    // one.
    if (!_unitData) _unitData = _unitsManager->GetUnitData(_attributable->GetValue<ParametersTag, UnitAttribute>());
    // Without data the reward is null, and SpawnLoot is still called. Kill doesn't wait for the
    // loot.
    SpawnLoot(_unitData ? _unitData->GetValue<StaticsTag, RewardAttribute>() : nullptr).Forget();
}

Task<> UnitLootHandler::SpawnLoot(std::shared_ptr<IReward> reward) {
    co_await _lootFactory->SpawnLoot(std::move(reward), _spawnPoint->GetPosition(), _spawnPoint->GetRotation(),
                                     nullptr);
}

}  // namespace game
