/*
 * Turns a target into a rotation for the weapon, and a ray into its miss distance at the enemy's
 * depth.
 */
#include "game/duel/opponents/aim_helper.h"

#include <cmath>
#include <limits>

#include "engine/base/random.h"
#include "engine/scene/transform.h"

namespace game::Legacy {

quat AimHelper::GetRequiredRotation(const Transform& /*botTransform*/, const Transform& firePoint, vec3 targetPosition,
                                    float randomPos) {
    // The two draws are independent, so the target moves within a square, not a circle.
    targetPosition.x += Random::Current().Range(-randomPos, randomPos);
    targetPosition.y += Random::Current().Range(-randomPos, randomPos);
    return LookRotation(Normalize(targetPosition - firePoint.GetPosition()));
}

vec2 AimHelper::GetDistanceFromEnemyOnZPlane(vec3 rayOrigin, vec3 rayDirection, vec3 enemyPosition) {
    constexpr float Parallel = 0.0001f;
    // A smaller z would make the division below blow up.
    if (std::abs(rayDirection.z) < Parallel) return vec2(std::numeric_limits<float>::infinity());
    // From z 0 to an enemy at z 10, a direction with z 0.5 needs a way of 20.
    const float way = (enemyPosition.z - rayOrigin.z) / rayDirection.z;
    return rayOrigin + rayDirection * way - enemyPosition;
}

}  // namespace game::Legacy
