#pragma once
#include "engine/space/shapes.h"

namespace engine {

// The part of the world that a projection matrix maps to -1..1 in all three directions.
struct Frustum {
    vec4 planes[6];  // A point is inside when dot(plane, (point, 1)) is positive for all.

    explicit Frustum(const mat4& matrix) {
        const mat4 rows = glm::transpose(matrix);
        for (int axis = 0; axis < 3; ++axis) {
            planes[axis * 2] = rows[3] + rows[axis];
            planes[axis * 2 + 1] = rows[3] - rows[axis];
        }
    }

    // False only when no part of the box is inside.
    bool MayHold(const Bounds& bounds) const {
        for (const vec4& plane : planes) {
            const vec3 normal(plane);
            const vec3 farthest(normal.x > 0 ? bounds.max.x : bounds.min.x, normal.y > 0 ? bounds.max.y : bounds.min.y,
                                normal.z > 0 ? bounds.max.z : bounds.min.z);
            if (glm::dot(normal, farthest) + plane.w < 0) return false;
        }
        return true;
    }
};

}  // namespace engine
