#pragma once
// Actions rate themselves with these curves. Each weight lies between 0 and 1.

#include "engine/space/math.h"
#include "game/names.h"

namespace game {

class HealthAttribute;

namespace UtilityCalculator {

// Both are 0 unless the distance lies strictly between the two limits. The first is high when the target is near, and
// the second when it is far.
float CalculateDistanceWeight(const vec3& unitPosition, const vec3& targetPosition, float minDistance,
                              float maxDistance);
float CalculateInverseDistanceWeight(const vec3& unitPosition, const vec3& targetPosition, float minDistance,
                                     float maxDistance);

// The weight rises from 0 at the threshold to 1 at no health.
float CalculateHealthWeight(const HealthAttribute& healthAttribute, float thresholdPercent);
float CalculateRandomMultiplierWeight(float minMultiplier, float maxMultiplier);

// Returns whether the target lies within 5 degrees of the transform's forward direction.
bool IsFacingTarget(const Transform& unitTransform, const vec3& targetPosition);

}  // namespace UtilityCalculator
}  // namespace game
