/*
 * Maps ranges, draws points in a box, and turns the movement of a unit into parameters for its
 * animator.
 */
#include "game/core/utilities/movement_math.h"

#include "engine/base/random.h"

namespace game {

float Remap(float value, float inputMin, float inputMax, float outputMin, float outputMax) {
    const float t = ExtensionFloat::InverseLerp(inputMin, inputMax, value);
    const float result = ExtensionFloat::Lerp(outputMin, outputMax, t);
    if (result < outputMin) return outputMin;
    return std::min(result, outputMax);
}

vec3 GetRandomPointInBounds(const Bounds& bounds) {
    Random& random = Random::Current();
    const vec3 reach = bounds.Size() * 0.5f;
    const float x = random.Range(-reach.x, reach.x), y = random.Range(-reach.y, reach.y);
    return {x, y, random.Range(-reach.z, reach.z)};
}

vec3 GetAnimatorMovementDirection(const vec3& forward, const vec3& direction) {
    float angle = glm::radians(AngleBetween(forward, WorldForward));
    // The angle alone doesn't tell left from right, so the sign comes from x. Looking and moving
    // along x gives 90 degrees and the result (0, 0, 1), straight ahead.
    if (forward.x < 0) angle = -angle;
    const float sin = std::sin(angle), cos = std::cos(angle);
    const vec3 turned(direction.x * cos - direction.z * sin, 0, direction.x * sin + direction.z * cos);
    const vec3 unit = Normalize(turned) * 1000.f;
    return vec3(std::nearbyint(unit.x), 0, std::nearbyint(unit.z)) / 1000.f;
}

float GetAnimatorMovementParam(float walkingSpeed, float runningSpeed, float speed) {
    // Answers before the divisions, so a standing unit gives 0 even if walkingSpeed is 0.
    if (speed == 0) return 0;
    if (speed <= walkingSpeed) return 0.5f * speed / walkingSpeed;
    // With a running speed of 8, a speed of 4 above walking gives 0.25 + 0.5 = 0.75.
    if (speed <= runningSpeed) return 0.5f * speed / runningSpeed + 0.5f;
    return 1;
}

}  // namespace game
