/*
 * Two families of turning functions end in the two overloads that take an up vector: one turns by
 * a fixed angle, the other by a share of what remains. The forms with a target point first reduce
 * it to a horizontal direction.
 */
#include "game/samples/framework/movement/transform_extensions.h"

#include "engine/scene/scene_object.h"
#include "engine/space/rotation.h"
#include "game/core/utilities/movement_math.h"

namespace game::TransformExtensions {

static vec3 GetDirection(const Transform& transform, const vec3& targetPoint) {
    return Normalize(ExcludeY(targetPoint - transform.GetPosition()));
}

// The squared length is compared, so a direction shorter than 0.00001 counts as zero.
static bool IsZero(const vec3& direction) { return glm::dot(direction, direction) < 1e-10f; }

void LookAtTarget(Transform& transform, const vec3& targetPoint, float rotationSpeed) {
    LookInDirection(transform, GetDirection(transform, targetPoint), rotationSpeed);
}

void LookInDirection(Transform& transform, const vec3& direction, float rotationSpeed) {
    LookInDirection(transform, direction, WorldUp, rotationSpeed);
}

void LookInDirection(Transform& transform, const vec3& direction, const vec3& up, float rotationSpeed) {
    // A zero direction defines no rotation to look along, so it must not reach LookRotation.
    if (IsZero(direction)) return;
    // The pace is even: with 90 degrees to go, a step of 30 arrives in three calls.
    transform.SetRotation(RotateToward(transform.GetRotation(), LookRotation(direction, up), rotationSpeed));
}

void LookAtTargetSmooth(Transform& transform, const vec3& targetPoint, float rotationSpeed) {
    LookInDirectionSmooth(transform, GetDirection(transform, targetPoint), rotationSpeed);
}

void LookInDirectionSmooth(Transform& transform, const vec3& direction, float rotationSpeed) {
    LookInDirectionSmooth(transform, direction, WorldUp, rotationSpeed);
}

void LookInDirectionSmooth(Transform& transform, const vec3& direction, const vec3& up, float rotationSpeed) {
    if (IsZero(direction)) return;
    // The turn slows down toward its end: a share of 0.5 leaves 45 of 90 degrees, then 22.5.
    transform.SetRotation(Nlerp(transform.GetRotation(), LookRotation(direction, up), rotationSpeed));
}

std::string GetHierarchyPath(const Transform& transform) { return transform.GetObject().GetPath(); }

}  // namespace game::TransformExtensions
