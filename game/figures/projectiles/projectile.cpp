/*
 * Lets one projectile object serve many flights by returning its attributes to their first state,
 * and can release it after a set time. The first call of ForgetLastFlight only takes the snapshot
 * that later calls restore.
 */
#include "game/figures/projectiles/projectile.h"

#include "engine/base/register.h"
#include "engine/tasks/waits.h"

namespace game {

REGISTER(Projectile)
REGISTER(ProjectileContractAttribute)

void Projectile::Describe(Fields<Projectile>& fields) { FIELDS(_autoRelease, _releaseTime); }

void Projectile::ForgetLastFlight() {
    if (!_ownAttributes) {
        _ownAttributes.emplace();
        for (const auto& [tag, group] : Attributes())
            for (const auto& attribute : group) _ownAttributes->push_back({tag, attribute, attribute->CopyInstance()});
        return;
    }
    // The loop walks a copy of the groups, because RemoveAttribute changes the original.
    for (const auto& [tag, group] : AttributeGroups(Attributes()))
        for (const auto& attribute : group)
            if (std::ranges::find(*_ownAttributes, attribute, &OwnAttribute::attribute) == _ownAttributes->end())
                RemoveAttribute(*tag, *attribute);
    // Values are written back into the same attribute objects, so references held by other
    // components stay valid.
    for (const OwnAttribute& own : *_ownAttributes) own.attribute->SetInstance(*own.original);
}

void Projectile::OnEnable() {
    if (_autoRelease) StartSequence(ReleaseDelayed());
}

Task<> Projectile::ReleaseDelayed() {
    co_await Seconds(_releaseTime);
    Release();
}

}  // namespace game
