#pragma once
// The triangles or the convex body of a mesh collider. Any number of colliders may share one.
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "engine/physics/bounds_tree.h"

namespace engine {

struct ShapeHit {
    float distance;
    vec3 normal;
};

class CollisionMesh {
public:
    // Makes a surface. A triangle is hit only on the side from which its corners run clockwise.
    static std::shared_ptr<const CollisionMesh> Triangles(std::span<const vec3> vertices,
                                                          std::span<const uint32_t> indices);
    // The smallest convex body around the points.
    static std::shared_ptr<const CollisionMesh> Convex(std::span<const vec3> points);

    bool IsConvex() const { return !_planes.empty(); }
    bool IsEmpty() const { return _bounds.IsEmpty(); }
    const Bounds& GetBounds() const { return _bounds; }
    std::span<const vec3> GetCorners() const { return _corners; }  // three for each triangle

    // The direction may have any length: distances are multiples of it. The normal has any length, too.
    std::optional<ShapeHit> RayCast(const Ray& ray, float maxDistance) const;
    // Whether the point lies inside a convex body.
    bool Contains(const vec3& point) const;
    const BoundsTree& GetTree() const { return _tree; }  // of the triangles

private:
    void Finish();

    std::vector<vec3> _corners;
    std::vector<Plane> _planes;  // of a convex body
    Bounds _bounds;
    BoundsTree _tree;
};

}  // namespace engine
