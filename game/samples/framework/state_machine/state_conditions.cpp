/*
 * Evaluates the guards of transitions from the present positions, input and physics at each check,
 * without keeping results. Construct walks the tree of nested conditions to hand them their
 * services.
 */
#include "game/samples/framework/state_machine/state_conditions.h"

#include "engine/application.h"
#include "engine/input/input.h"
#include "engine/physics/physics_world.h"
#include "engine/scene/container.h"
#include "game/core/utilities/movement_math.h"

namespace game::AI {

void NestingCondition::Construct(Container& resolver) const {
    for (const ConditionPointer& condition : _conditions) {
        // Only conditions that are also an Object can be injected. Nested ones are searched
        // whether or not they are.
        if (auto* object = dynamic_cast<Object*>(condition.get())) resolver.Inject(*object);
        if (const auto* nesting = dynamic_cast<const NestingCondition*>(condition.get())) nesting->Construct(resolver);
    }
}

bool KeyPressedCondition::Check() const { return Application::Current().input->IsDown(_key); }

bool DistanceCondition::Check() const {
    return _target && glm::distance(_origin->GetPosition(), _target->GetPosition()) <= _distance;
}

bool DistanceToTargetCondition::Check() const {
    const ICombatTarget* target = _target.Get();
    return target && GetGap(_transform->GetPosition(), *target) <= _distance;
}

bool FacingTargetCondition::Check() const {
    const ICombatTarget* target = _target.Get();
    if (!target) return false;
    const vec3 direction = Normalize(ExcludeY(target->GetTransform().GetPosition() - _transform->GetPosition()));
    // Maps the cosine from -1..1 to 0..1. For a cosine of 0.89 this gives 0.945, and the error is
    // 180 - 170.1 = 9.9, just within a limit of 10.
    const float facing = Clamp01((glm::dot(direction, _transform->GetForward()) + 1) * 0.5f);
    return 180 - 180 * facing <= _angleError;
}

bool NoObstacleCondition::Check() const {
    const ICombatTarget* target = _target.Get();
    if (!target) return false;
    const vec3 origin = _origin->GetPosition(), way = target->CenterPosition() - origin;
    // The ray ends at the target's centre, so obstacles behind it don't count.
    return !PhysicsWorld::Current().RayCast({origin, way}, glm::length(way), _obstaclesMask);
}

}  // namespace game::AI
