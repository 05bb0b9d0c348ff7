#pragma once
// Boxes along the axes, rays and planes.
#include <limits>
#include <optional>

#include "engine/space/math.h"

namespace engine {

// Empty until something is included.
struct Bounds {
    vec3 min{std::numeric_limits<float>::infinity()};
    vec3 max{-std::numeric_limits<float>::infinity()};

    static Bounds Around(const vec3& center, const vec3& size) { return {center - size * 0.5f, center + size * 0.5f}; }

    bool IsEmpty() const { return min.x > max.x; }
    vec3 Center() const { return (min + max) * 0.5f; }
    vec3 Size() const { return max - min; }

    void Include(const vec3& point) {
        min = glm::min(min, point);
        max = glm::max(max, point);
    }
    void Include(const Bounds& other) {
        min = glm::min(min, other.min);
        max = glm::max(max, other.max);
    }
    bool Contains(const vec3& point) const { return ClosestPoint(point) == point; }
    bool Intersects(const Bounds& other) const {
        return glm::all(glm::lessThanEqual(min, other.max)) && glm::all(glm::greaterThanEqual(max, other.min));
    }
    // The point itself when it lies inside.
    vec3 ClosestPoint(const vec3& point) const { return glm::clamp(point, min, max); }

    // The bounds of this box after a move, turn or scale.
    Bounds Transformed(const mat4& matrix) const;
};

struct Ray {
    vec3 origin{0};
    vec3 direction{0, 0, 1};  // of length 1

    vec3 At(float distance) const { return origin + direction * distance; }
};

struct Plane {
    vec3 normal{0, 1, 0};  // of length 1
    float offset = 0;      // of the plane from the world's origin, along the normal

    static Plane Through(const vec3& point, const vec3& normal) { return {normal, glm::dot(normal, point)}; }

    // Positive on the side to which the normal points.
    float DistanceTo(const vec3& point) const { return glm::dot(normal, point) - offset; }
    // How far along the ray the plane is met, from either side; none when it lies behind or runs along.
    std::optional<float> Hit(const Ray& ray) const;
};

}  // namespace engine
