#pragma once

#include "engine/scene/component.h"
#include "game/core/ids/uid.h"
#include "game/names.h"

namespace game {

class FactoriesManager;
class Unit;
class UnitsConfig;
class UnitsFactory;

// The point spawns a unit at its place when it is enabled without one, and may spawn another one after each death.
class UnitSpawnPoint : public Component {
    REFLECTED(UnitSpawnPoint, Component)
    static void Describe(Fields<UnitSpawnPoint>& fields);

public:
    // Nothing happens while the point has a living unit. A spawn that is under way goes on when the point is disabled.
    Task<> Spawn();
    // Spawns after so many seconds, unless the point is disabled before.
    virtual Task<> RespawnEntities(float time);

    Unit* SpawnedUnit() const { return _spawnedUnit.Get(); }  // none after its death

protected:
    void OnEnable() override;
    void OnDisable() override { _cancellationSource.Cancel(); }

private:
    void Construct(FactoriesManager& factories);
    void ForgetUnit();
    void HandleDeath();

    UIDRef<UnitsConfig> _unitToSpawn;
    bool _isRespawnable = false;
    float _respawnTime = 0;  // seconds
    UnitsFactory* _unitsFactory = nullptr;
    CancelSource _cancellationSource;
    bool _isSpawning = false;
    Ref<Unit> _spawnedUnit;
    Subscriptions _unitEvents;
};

}  // namespace game
