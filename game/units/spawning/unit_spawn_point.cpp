/*
 * Keeps a unit at a place: enabling the point spawns one, and its death may start a timed respawn.
 * Spawn watches the attributes added to the new unit, and a DeathAttribute among them leads to
 * HandleDeath, which calls RespawnEntities and so Spawn again.
 */
#include "game/units/spawning/unit_spawn_point.h"

#include "engine/base/register.h"
#include "game/combat/combat_attributes.h"
#include "game/items/equipment/units_manager.h"
#include "game/services/factories/factories_manager.h"
#include "game/units/effects.h"
#include "game/units/spawning/units_factory.h"

namespace game {

REGISTER(UnitSpawnPoint)
void UnitSpawnPoint::Describe(Fields<UnitSpawnPoint>& fields) { FIELDS(_unitToSpawn, _isRespawnable, _respawnTime); }

void UnitSpawnPoint::Construct(FactoriesManager& factories) { _unitsFactory = &factories.GetFactory<UnitsFactory>(); }

void UnitSpawnPoint::OnEnable() {
    // OnDisable cancelled the last source, so waits need a fresh one.
    _cancellationSource = CancelSource();
    Spawn().Forget();
}

Task<> UnitSpawnPoint::Spawn() {
    const Transform& place = GetTransform();
    _spawnedUnit = co_await _unitsFactory->SpawnUnit(_unitToSpawn, place.GetPosition(), place.GetRotation());
    _onUnitAttributeAdded = _spawnedUnit->OnAttributeAdded.Subscribe([this](const Type& tag, Attribute& attribute) {
        if (IsEffect<DeathAttribute>(tag, attribute)) HandleDeath();
    });
}

void UnitSpawnPoint::HandleDeath() {
    // Ends the watch on the dead unit; Spawn subscribes to the next one.
    _onUnitAttributeAdded.Unsubscribe();
    _spawnedUnit = nullptr;
    if (_isRespawnable) RespawnEntities(_respawnTime).Forget();
}

Task<> UnitSpawnPoint::RespawnEntities(float time) {
    co_await Seconds(time, _cancellationSource.GetToken());
    co_await Spawn();
}

}  // namespace game
