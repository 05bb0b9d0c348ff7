/*
 * Releases a projectile when it is disabled or, with _autoRelease set, once _releaseTime has
 * passed since it was enabled, whichever comes first.
 */
#include "game/units/projectiles/projectile.h"

#include "engine/base/register.h"
#include "engine/tasks/waits.h"

namespace game {

REGISTER(Projectile)
REGISTER(ProjectileContractAttribute)

void Projectile::Describe(Fields<Projectile>& fields) { FIELDS(_autoRelease, _releaseTime); }

void Projectile::OnEnable() {
    if (_autoRelease) StartSequence(ReleaseDelayed());
}

Task<> Projectile::ReleaseDelayed() {
    co_await Seconds(_releaseTime);
    Release();
}

}  // namespace game
