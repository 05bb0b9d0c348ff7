#pragma once

#include "game/samples/framework/death_handlers.h"

namespace game {

class FactoriesManager;
class IReward;
class LootFactory;
class UnitData;
class UnitsManager;

// The handler drops the reward of the unit's kind as loot, at each death.
class UnitLootHandler : public DeathHandler {
    REFLECTED(UnitLootHandler, DeathHandler)
    static void Describe(Fields<UnitLootHandler>& fields);

public:
    void Kill() override;
    Task<> SpawnLoot(std::shared_ptr<IReward> reward);

private:
    void Construct(Needs needs, FactoriesManager& factories);

    Ref<Transform> _spawnPoint;
    LootFactory* _lootFactory = nullptr;
    const UnitsManager* _unitsManager = nullptr;
    const UnitData* _unitData = nullptr;  // It is looked up at the first death.
};

}  // namespace game
