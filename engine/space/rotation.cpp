/*
 * Builds, compares and blends unit quaternions with the help of glm. Angles come and go in degrees
 * and are radians only inside. Directions are normalized first, so their length doesn't matter.
 */
#include "engine/space/rotation.h"

namespace engine {

quat Euler(const vec3& degrees) {
    const vec3 half = glm::radians(degrees) * 0.5f;
    const vec3 c = glm::cos(half), s = glm::sin(half);
    // The product y * x * z written out, with w first.
    return {c.y * c.x * c.z + s.y * s.x * s.z, c.y * s.x * c.z + s.y * c.x * s.z, s.y * c.x * c.z - c.y * s.x * s.z,
            c.y * c.x * s.z - s.y * s.x * c.z};
}

vec3 EulerAngles(const quat& rotation) {
    const glm::mat3 axes = glm::mat3_cast(glm::normalize(rotation));
    // Rounding may carry the sine past 1, where asin gives NaN.
    const float sinPitch = std::clamp(-axes[2].y, -1.f, 1.f);
    vec3 angles;
    if (std::abs(sinPitch) < 0.99999f)
        angles = {std::asin(sinPitch), std::atan2(axes[2].x, axes[2].z), std::atan2(axes[0].y, axes[1].y)};
    else  // straight up or down: yaw and roll are one turn
        angles = {std::copysign(glm::radians(90.f), sinPitch), std::atan2(-axes[0].z, axes[0].x), 0};
    angles = glm::degrees(angles);
    return {Repeat(angles.x, 360), Repeat(angles.y, 360), Repeat(angles.z, 360)};
}

quat AngleAxis(float degrees, const vec3& axis) { return glm::angleAxis(glm::radians(degrees), Normalize(axis)); }

quat LookRotation(const vec3& forward, const vec3& up) {
    const vec3 z = Normalize(forward);
    if (z == vec3(0)) return NoRotation;
    const vec3 x = Normalize(glm::cross(up, z));
    if (x == vec3(0)) return FromToRotation(WorldForward, z);
    return glm::quat_cast(glm::mat3(x, glm::cross(z, x), z));
}

quat FromToRotation(const vec3& from, const vec3& to) {
    const vec3 a = Normalize(from), b = Normalize(to);
    if (a == vec3(0) || b == vec3(0)) return NoRotation;
    const float cosine = glm::dot(a, b);
    // Normalizing halves the angle: for 90 degrees, w = 1 and a cross product of length 1 give w =
    // 0.707, the cosine of 45. Near half a turn both shrink to zero, so that case goes to
    // AngleAxis().
    if (cosine > -0.99999f) return glm::normalize(quat(1 + cosine, glm::cross(a, b)));
    // Half a turn, about any axis that is square to them.
    return AngleAxis(180, glm::cross(a, std::abs(a.x) < 0.7f ? WorldRight : WorldUp));
}

float AngleBetween(const quat& a, const quat& b) {
    // A quaternion and its negative are the same rotation, hence the absolute value.
    const float cosine = std::min(std::abs(glm::dot(a, b)), 1.f);
    return cosine > 0.999999f ? 0 : glm::degrees(2 * std::acos(cosine));
}

quat Slerp(const quat& from, const quat& to, float t) { return glm::slerp(from, to, Clamp01(t)); }

quat Nlerp(const quat& from, const quat& to, float t) {
    t = Clamp01(t);
    return glm::normalize(from * (1 - t) + to * (glm::dot(from, to) < 0 ? -t : t));
}

quat RotateToward(const quat& from, const quat& to, float degrees) {
    const float angle = AngleBetween(from, to);
    // With 90 degrees to go and 30 allowed, t is 1/3. The test for 0 avoids a division by zero
    // when degrees is negative.
    return angle <= degrees || angle == 0 ? to : Slerp(from, to, degrees / angle);
}

}  // namespace engine
