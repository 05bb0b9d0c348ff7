#pragma once
// The handler lets the unit's main weapon fly away from the attacker when the unit dies.
#include "game/figures/death_handler.h"

namespace game {

class FactoriesManager;
class LootFactory;

class DropWeaponHandler : public DeathHandler {
    REFLECTED(DropWeaponHandler, DeathHandler)
    static void Describe(Fields<DropWeaponHandler>& fields);

public:
    void Kill() override { SpawnLoot().Forget(); }

private:
    void Construct(FactoriesManager& factories);
    Task<> SpawnLoot();

    Ref<Transform> _transform;  // the unit's body
    Ref<Transform> _spawnPoint;
    float _force = 0;   // metres a second
    float _torque = 0;  // The fastest spin about each axis, in radians a second.
    LootFactory* _lootFactory = nullptr;
};

}  // namespace game
