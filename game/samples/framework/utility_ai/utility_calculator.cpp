/*
 * Distance, health and chance become weights here. The two distance weights share one linear
 * helper, and each replaces a missing share with the value that makes its own result 0.
 */
#include "game/samples/framework/utility_ai/utility_calculator.h"

#include "engine/base/random.h"
#include "engine/scene/transform.h"
#include "game/combat/combat_attributes.h"

namespace game::UtilityCalculator {

// Returns where the distance lies between its limits, from 0 to 1, or none when it lies outside.
static std::optional<float> GetShare(float distance, float min, float max) {
    // The strict comparisons also rule out equal limits, so the division is never by 0.
    if (min < distance && distance < max) return (distance - min) / (max - min);
    return std::nullopt;
}

float CalculateDistanceWeight(const vec3& unitPosition, const vec3& targetPosition, float minDistance,
                              float maxDistance) {
    // With limits of 0 and 4, a distance of 1 gives 1 - 0.25 = 0.75.
    return 1 - GetShare(glm::distance(unitPosition, targetPosition), minDistance, maxDistance).value_or(1);
}

float CalculateInverseDistanceWeight(const vec3& unitPosition, const vec3& targetPosition, float minDistance,
                                     float maxDistance) {
    return GetShare(glm::distance(unitPosition, targetPosition), minDistance, maxDistance).value_or(0);
}

float CalculateHealthWeight(const HealthAttribute& healthAttribute, float thresholdPercent) {
    const float percent = healthAttribute.Value() * 100 / healthAttribute.MaxValue();
    // Health of 30 out of 200 is 15 percent. With a threshold of 50 the weight is 1 - 15 / 50 =
    // 0.7.
    return percent < thresholdPercent ? 1 - percent / thresholdPercent : 0;
}

float CalculateRandomMultiplierWeight(float minMultiplier, float maxMultiplier) {
    // The result may be negative if the lower limit is.
    return Random::Current().Range(minMultiplier, maxMultiplier);
}

bool IsFacingTarget(const Transform& unitTransform, const vec3& targetPosition) {
    constexpr float GreatestAngle = 5;
    return AngleBetween(unitTransform.GetForward(), targetPosition - unitTransform.GetPosition()) <= GreatestAngle;
}

}  // namespace game::UtilityCalculator
