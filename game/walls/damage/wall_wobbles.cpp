/*
 * Keeps short-lived wobbles for damaged blocks near a hit. StartNearby fills slots, Tick ages the
 * slots of one wall and frees those that have run out or whose block has broken, and Clear frees
 * them early. The slots hold bare wall pointers, so Clear has to run before a wall goes away, or
 * its slots stay taken.
 */
#include "game/walls/damage/wall_wobbles.h"

#include <algorithm>

#include "game/walls/blocks/block_wall.h"
#include "game/walls/damage/wall_impact_profile.h"

namespace game {

void WallWobbles::StartNearby(const BlockWall& wall, const vec3& worldPoint) {
    const WallImpactProfile& profile = WallImpactProfile::Current();
    for (int32_t i = 0; i < std::ssize(wall.Blocks()); ++i) {
        if (wall.IsBroken(i) || !wall.Blocks()[i].IsDamaged()) continue;
        if (glm::distance(wall.BlockWorldCenter(i), worldPoint) > WallImpactProfile::LooseWobbleRadius) continue;
        // A block that still wobbles starts again in its own slot, so it doesn't use up a second
        // one.
        auto slot =
            std::ranges::find_if(_slots, [&](const Wobble& held) { return held.Wall == &wall && held.Block == i; });
        if (slot == _slots.end()) slot = std::ranges::find(_slots, nullptr, &Wobble::Wall);
        if (slot != _slots.end()) *slot = {&wall, i, 0, profile.LooseWobbleLife, profile.LooseWobbleDegrees};
    }
}

void WallWobbles::Tick(const BlockWall& wall, float seconds) {
    for (Wobble& wobble : _slots) {
        if (wobble.Wall != &wall) continue;
        wobble.Age += seconds;
        if (wall.IsBroken(wobble.Block) || wobble.Age >= wobble.Life) wobble = {};
    }
}

void WallWobbles::Clear(const BlockWall& wall) {
    for (Wobble& wobble : _slots)
        if (wobble.Wall == &wall) wobble = {};
}

}  // namespace game
