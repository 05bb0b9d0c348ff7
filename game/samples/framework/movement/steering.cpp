/*
 * Small helpers bind a unit's attributes to its transform, so that callers can turn it and direct
 * its walk without looking anything up in each frame. Turner acts on the transform at once, while
 * Walker only writes a target position.
 */
#include "game/samples/framework/movement/steering.h"

#include "engine/base/clock.h"
#include "engine/scene/transform.h"
#include "game/figures/effects.h"
#include "game/samples/framework/movement/transform_extensions.h"

namespace game {

TargetReader::TargetReader(const IAttributable& unit)
    : _combatTargetAttribute(RequireAttribute<VariablesTag, CombatTargetAttribute>(unit)) {}

Turner::Turner(const IAttributable& unit, Transform& transform)
    : _transform(&transform),
      _rotationSpeedAttribute(RequireAttribute<CharacteristicsTag, RotationSpeedAttribute>(unit)) {}

// The share grows with the frame time: a rotation speed of 10 and a frame of 0.02 seconds give
// 0.2.
float Turner::GetShare() const { return _rotationSpeedAttribute->Value() * Clock::Current().GetDelta(); }

void Turner::TurnTo(const vec3& point) const {
    TransformExtensions::LookAtTargetSmooth(*_transform, point, GetShare());
}
void Turner::TurnTo(const ICombatTarget& target) const { TurnTo(target.GetTransform().GetPosition()); }

// Unlike in TurnTo, the direction is not flattened, so a vertical part can tilt the unit.
void Turner::TurnAlong(const vec3& direction) const {
    TransformExtensions::LookInDirectionSmooth(*_transform, direction, GetShare());
}

Walker::Walker(const IAttributable& unit, Transform& transform)
    : _transform(&transform), _movePositionAttribute(RequireAttribute<VariablesTag, MovePositionAttribute>(unit)) {}

vec3 Walker::GetPosition() const { return _transform->GetPosition(); }

float GetGap(const vec3& point, const ICombatTarget& target) {
    // The result is negative inside the radius: a distance of 1 and a radius of 1.5 give -0.5.
    return glm::distance(point, target.GetTransform().GetPosition()) - target.Radius();
}

}  // namespace game
