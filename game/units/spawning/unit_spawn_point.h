#pragma once

#include "engine/scene/component.h"
#include "game/core/ids/uid.h"
#include "game/names.h"

namespace game {

class FactoriesManager;
class Unit;
class UnitsConfig;
class UnitsFactory;

// The point spawns a unit at its place each time it is enabled, and may spawn another one after each death.
class UnitSpawnPoint : public Component {
    REFLECTED(UnitSpawnPoint, Component)
    static void Describe(Fields<UnitSpawnPoint>& fields);

public:
    // A spawn that is under way goes on when the point is disabled.
    Task<> Spawn();
    // Spawns after so many seconds, unless the point is disabled before.
    virtual Task<> RespawnEntities(float time);

    Unit* SpawnedUnit() const { return _spawnedUnit.Get(); }  // none after its death

protected:
    void OnEnable() override;
    void OnDisable() override { _cancellationSource.Cancel(); }

private:
    void Construct(FactoriesManager& factories);
    void HandleDeath();

    UIDRef<UnitsConfig> _unitToSpawn;
    bool _isRespawnable = false;
    float _respawnTime = 0;  // seconds
    UnitsFactory* _unitsFactory = nullptr;
    CancelSource _cancellationSource;
    Ref<Unit> _spawnedUnit;
    Subscription _onUnitAttributeAdded;
};

}  // namespace game
