/*
 * Lists the fields of the notch types and tells which edges of a block may get a notch.
 */
#include "game/walls/mesh/wall_breach_profile.h"

#include "engine/base/register.h"

namespace game {

void WallBreachSides::Describe(Fields<WallBreachSides>& fields) { FIELDS(left, right, top, bottom); }

// Numbers other than 0, 1 and 2 all count as the bottom.
bool WallBreachSides::Allows(int edge) const { return edge == 0 ? left : edge == 1 ? top : edge == 2 ? right : bottom; }

void WallBreachProfile::Describe(Fields<WallBreachProfile>& fields) {
    FIELDS(name, weight, depthScale, corner, useForWood, useForBrick, useForMetal, lowerInset, upperInset, points);
}

REGISTER(WallBreachProfileSet)
void WallBreachProfileSet::Describe(Fields<WallBreachProfileSet>& fields) { FIELDS(breachProfiles); }

}  // namespace game
