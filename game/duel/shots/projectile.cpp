/*
 * When enabled with _autoRelease set, a projectile starts a sequence that waits _releaseTime
 * seconds and then calls Release; without the flag no timer is started.
 */
#include "game/duel/shots/projectile.h"

#include "engine/base/register.h"
#include "engine/tasks/waits.h"

namespace game {

REGISTER(Projectile)
void Projectile::Describe(Fields<Projectile>& fields) {
    fields("_autoRelease", &Projectile::_autoRelease)("_releaseTime", &Projectile::_releaseTime);
}

void Projectile::OnEnable() {
    if (_autoRelease) StartSequence(ReleaseDelayed());
}

Task<> Projectile::ReleaseDelayed() {
    co_await Seconds(_releaseTime);
    Release();
}

}  // namespace game
