#pragma once
// The geometry of aiming.
#include "engine/space/rotation.h"
#include "game/names.h"

namespace engine {
class Transform;
}

namespace game::Legacy {

class AimHelper {
public:
    // The rotation that looks from the fire point at the target, which is first moved by up to `randomPos` metres in x
    // and in y. A target at the fire point gives no rotation.
    static quat GetRequiredRotation(const Transform& botTransform, const Transform& firePoint, vec3 targetPosition,
                                    float randomPos);
    // How far beside and above the enemy a ray passes at his depth. A ray that never gets there misses infinitely far.
    static vec2 GetDistanceFromEnemyOnZPlane(vec3 rayOrigin, vec3 rayDirection, vec3 enemyPosition);
};

}  // namespace game::Legacy
