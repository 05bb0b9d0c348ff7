/*
 * Carries a box through a matrix and finds where a ray meets a plane.
 */
#include "engine/space/shapes.h"

namespace engine {

Bounds Bounds::Transformed(const mat4& matrix) const {
    if (IsEmpty()) return *this;
    const vec3 half = Size() * 0.5f;
    // Absolute columns add up to the farthest corner: a square of half size 1, turned by 45
    // degrees, reaches 0.707 + 0.707 = 1.414.
    const vec3 reach =
        glm::abs(vec3(matrix[0])) * half.x + glm::abs(vec3(matrix[1])) * half.y + glm::abs(vec3(matrix[2])) * half.z;
    const vec3 center(matrix * vec4(Center(), 1));
    return {center - reach, center + reach};
}

std::optional<float> Plane::Hit(const Ray& ray) const {
    const float approach = glm::dot(normal, ray.direction);
    if (std::abs(approach) < 1e-7f) return std::nullopt;
    const float distance = -DistanceTo(ray.origin) / approach;
    return distance >= 0 ? std::optional(distance) : std::nullopt;
}

}  // namespace engine
