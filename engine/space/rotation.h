#pragma once
// Rotations: quaternions that turn vectors (rotation * vector); a * b turns by b first. A yaw (y) of 90 degrees looks
// right, a pitch (x) of 90 looks down.
#include <glm/gtc/quaternion.hpp>

#include "engine/space/math.h"

namespace engine {

using glm::quat;

inline constexpr quat NoRotation{1, 0, 0, 0};

// Angles in degrees, turned about z, then x, then y.
quat Euler(const vec3& degrees);
inline quat Euler(float x, float y, float z) { return Euler(vec3(x, y, z)); }
// The angles that Euler() takes, each in [0, 360).
vec3 EulerAngles(const quat& rotation);

quat AngleAxis(float degrees, const vec3& axis);

// Turns forward (z) into the given direction, with `up` as near to up as it gets. A zero direction gives no rotation.
quat LookRotation(const vec3& forward, const vec3& up = WorldUp);

// The shortest turn from one direction to another.
quat FromToRotation(const vec3& from, const vec3& to);

// In degrees, 0 to 180.
float AngleBetween(const quat& a, const quat& b);

// The shorter way round, never beyond the ends: Slerp turns evenly, Nlerp is cheaper and nearly even.
quat Slerp(const quat& from, const quat& to, float t);
quat Nlerp(const quat& from, const quat& to, float t);

// By at most so many degrees.
quat RotateToward(const quat& from, const quat& to, float degrees);

}  // namespace engine
