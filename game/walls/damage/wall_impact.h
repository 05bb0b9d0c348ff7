#pragma once
#include "engine/space/math.h"
#include "game/names.h"
#include "game/wall_meta/wall_materials.h"

namespace game {

// A hit on a block wall, in the wall's own space.
struct WallImpact {
    vec3 Point;
    vec3 Direction;  // of length 1
    float Face;      // +1 or -1, the side of the wall that it strikes
    WallWeapon Weapon;
    vec3 WallScale;  // of the wall in the world
};

}  // namespace game
