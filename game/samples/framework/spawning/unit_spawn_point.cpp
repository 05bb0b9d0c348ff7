/*
 * Keeps at most one unit per point and replaces it after death if the point is respawnable.
 * Enabling the point calls Spawn, which subscribes to the new unit's death and release. Either
 * event makes the point forget the unit, and a death may also start the timed wait that leads back
 * to Spawn.
 */
#include "game/samples/framework/spawning/unit_spawn_point.h"

#include "engine/base/register.h"
#include "engine/base/scope_guard.h"
#include "game/combat/combat_attributes.h"
#include "game/figures/effects.h"
#include "game/items/equipment/units_manager.h"
#include "game/samples/framework/spawning/units_factory.h"
#include "game/services/factories/factories_manager.h"

namespace game {

REGISTER(UnitSpawnPoint)
void UnitSpawnPoint::Describe(Fields<UnitSpawnPoint>& fields) { FIELDS(_unitToSpawn, _isRespawnable, _respawnTime); }

void UnitSpawnPoint::Construct(FactoriesManager& factories) { _unitsFactory = &factories.GetFactory<UnitsFactory>(); }

void UnitSpawnPoint::OnEnable() {
    // OnDisable cancels the source, so each enabling needs a fresh one for its respawn waits.
    _cancellationSource = CancelSource();
    Spawn().Forget();
}

Task<> UnitSpawnPoint::Spawn() {
    // The flag covers the time in which the factory is still at work and _spawnedUnit is empty, so
    // a second call can't add another unit.
    if (_spawnedUnit || _isSpawning) co_return;
    _isSpawning = true;
    // The guard clears the flag even when the spawn throws, so the point can try again.
    const ScopeGuard done([this] { _isSpawning = false; });
    const Transform& place = GetTransform();
    _spawnedUnit = co_await _unitsFactory->SpawnUnit(_unitToSpawn, place.GetPosition(), place.GetRotation());
    _unitEvents.Add(_spawnedUnit->OnAttributeAdded.Subscribe([this](const Type& tag, Attribute& attribute) {
        if (IsEffect<DeathAttribute>(tag, attribute)) HandleDeath();
    }));
    // A unit that is put away alive may soon be another point's.
    _unitEvents.Add(_spawnedUnit->OnReleased.Subscribe([this](IAssetInstance&) { ForgetUnit(); }));
}

void UnitSpawnPoint::ForgetUnit() {
    _unitEvents.Unsubscribe();
    _spawnedUnit = nullptr;
}

void UnitSpawnPoint::HandleDeath() {
    // The dead unit must be forgotten first, because Spawn returns at once while _spawnedUnit is
    // set.
    ForgetUnit();
    if (_isRespawnable) RespawnEntities(_respawnTime).Forget();
}

Task<> UnitSpawnPoint::RespawnEntities(float time) {
    co_await Seconds(time, _cancellationSource.GetToken());
    co_await Spawn();
}

}  // namespace game
