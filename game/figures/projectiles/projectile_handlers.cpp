/*
 * Reacts to marks on a projectile: its death releases it and can spawn an explosion, and a hit
 * mark hides its trail. Both death handlers act on the same death, the spawn at once and the
 * release a frame later.
 */
#include "game/figures/projectiles/projectile_handlers.h"

#include "engine/base/register.h"
#include "game/combat/combat_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/figures/effects.h"
#include "game/figures/projectiles/projectiles_factory.h"
#include "game/services/factories/factories_manager.h"

namespace game {
REGISTER(ProjectileDeathHandler)
REGISTER(ProjectileExplousionSpawnHandler)
REGISTER(MissileTrailHandler)

Task<> ProjectileDeathHandler::ReleaseProjectile() {
    // The wait keeps the projectile in use while other handlers of this death still read its place
    // and values.
    co_await NextFrame();
    if (auto* projectile = Cast<Projectile>(_attributable.GetObject())) projectile->Release();
}

// ---- ProjectileExplousionSpawnHandler

void ProjectileExplousionSpawnHandler::Describe(Fields<ProjectileExplousionSpawnHandler>& fields) {
    FIELDS(_projectileContainer, _projectileContract);
}

void ProjectileExplousionSpawnHandler::Construct(FactoriesManager& factories) {
    _projectilesFactory = &factories.GetFactory<ProjectilesFactory>();
}

// The place is read now, while the projectile is still where it died. The spawn isn't awaited, so
// it may finish after Kill has returned.
void ProjectileExplousionSpawnHandler::Kill() {
    const Ref<Projectile> projectile = Cast<Projectile>(_attributable.GetObject());
    const vec3 place = _projectileContainer->GetPosition();
    _projectilesFactory->SpawnChildProjectile(_projectileContract, *projectile, place, place, NoRotation).Forget();
}

// ---- MissileTrailHandler

void MissileTrailHandler::Describe(Fields<MissileTrailHandler>& fields) { FIELDS(_missileTrailTemplate); }

void MissileTrailHandler::OnEnable() {
    AttributeHandler::OnEnable();
    // The last flight may have hidden the trail, so each enabling shows it again.
    _missileTrailTemplate->SetActive(true);
}

void MissileTrailHandler::HandleAttributeAdding(const Type& tag, Attribute& attribute) {
    if (!IsEffect<ShotDoHitAttribute>(tag, attribute)) return;
    _missileTrailTemplate->SetActive(false);
    // Removal comes last, as nothing may use the attribute afterwards.
    _attributable->RemoveAttribute(tag, attribute);
}

}  // namespace game
