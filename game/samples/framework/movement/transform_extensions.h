#pragma once
// These functions turn a transform a little at each call. The forms with a target point turn about the vertical axis
// only. A direction without length leaves the transform as it is.

#include <string>

#include "engine/space/math.h"
#include "game/names.h"

namespace game::TransformExtensions {

// These turn by at most `rotationSpeed` degrees.
void LookAtTarget(Transform& transform, const vec3& targetPoint, float rotationSpeed);
void LookInDirection(Transform& transform, const vec3& direction, float rotationSpeed);
void LookInDirection(Transform& transform, const vec3& direction, const vec3& up, float rotationSpeed);

// These turn by the share `rotationSpeed`, 0 to 1, of the remaining way.
void LookAtTargetSmooth(Transform& transform, const vec3& targetPoint, float rotationSpeed);
void LookInDirectionSmooth(Transform& transform, const vec3& direction, float rotationSpeed);
void LookInDirectionSmooth(Transform& transform, const vec3& direction, const vec3& up, float rotationSpeed);

std::string GetHierarchyPath(const Transform& transform);  // "Root/Child/Name"

}  // namespace game::TransformExtensions
