/*
 * Prepares mesh geometry for collision and casts rays against it. Both factories store three
 * corners for each triangle and end with Finish, which builds the bounds and the tree; a convex
 * body also gets outward planes. The presence of planes decides how a ray is tested: against all
 * planes of a convex body, or against the triangles that the tree finds.
 */
#include "engine/physics/collision_mesh.h"

#include <LinearMath/btConvexHullComputer.h>

#include <stdexcept>

namespace engine {

std::shared_ptr<const CollisionMesh> CollisionMesh::Triangles(std::span<const vec3> vertices,
                                                              std::span<const uint32_t> indices) {
    auto mesh = std::make_shared<CollisionMesh>();
    mesh->_corners.reserve(indices.size());
    for (const uint32_t index : indices) {
        if (index >= vertices.size()) throw std::out_of_range("a triangle names a vertex that its mesh doesn't have");
        mesh->_corners.push_back(vertices[index]);
    }
    // Drops an incomplete last triangle: 7 indices leave 6 corners.
    mesh->_corners.resize(indices.size() / 3 * 3);
    mesh->Finish();
    return mesh;
}

std::shared_ptr<const CollisionMesh> CollisionMesh::Convex(std::span<const vec3> points) {
    auto mesh = std::make_shared<CollisionMesh>();
    btConvexHullComputer hull;
    // Fewer than four points enclose no volume, so the mesh stays empty and, having no planes,
    // doesn't count as convex.
    if (points.size() >= 4) hull.compute(&points[0].x, sizeof(vec3), static_cast<int>(points.size()), 0, 0);
    const auto corner = [&](int vertex) {
        const btVector3& position = hull.vertices[vertex];
        return vec3(position.x(), position.y(), position.z());
    };
    // The mean of the hull's vertices serves as an inner point, from which the normals below are
    // made to point away.
    vec3 middle(0);
    for (int i = 0; i < hull.vertices.size(); ++i) middle += corner(i) / float(hull.vertices.size());
    for (int face = 0; face < hull.faces.size(); ++face) {
        const auto* const start = &hull.edges[hull.faces[face]];
        const vec3 first = corner(start->getSourceVertex());
        // Splits the face into a fan around its first corner: a face 0, 1, 2, 3 gives the
        // triangles 0, 1, 2 and 0, 2, 3.
        for (const auto* edge = start->getNextEdgeOfFace(); edge->getTargetVertex() != start->getSourceVertex();
             edge = edge->getNextEdgeOfFace()) {
            vec3 a = corner(edge->getSourceVertex()), b = corner(edge->getTargetVertex());
            vec3 normal = glm::cross(a - first, b - first);
            if (glm::dot(normal, first - middle) < 0) {
                std::swap(a, b);
                normal = -normal;
            }
            const float length = glm::length(normal);
            // A triangle without area has no usable normal, and the division below would fail.
            if (length < 1e-12f) continue;
            mesh->_corners.insert(mesh->_corners.end(), {first, a, b});
            mesh->_planes.push_back(Plane::Through(first, normal / length));
        }
    }
    mesh->Finish();
    return mesh;
}

void CollisionMesh::Finish() {
    std::vector<Bounds> bounds(_corners.size() / 3);
    for (size_t i = 0; i < _corners.size(); ++i) {
        // Box i / 3 belongs to the triangle with that number, so the tree's items are triangle
        // numbers, as RayCast expects.
        bounds[i / 3].Include(_corners[i]);
        _bounds.Include(_corners[i]);
    }
    _tree.Build(bounds);
}

bool CollisionMesh::Contains(const vec3& point) const {
    if (!IsConvex()) return false;
    for (const Plane& plane : _planes)
        if (plane.DistanceTo(point) >= 0) return false;
    return true;
}

std::optional<ShapeHit> CollisionMesh::RayCast(const Ray& ray, float maxDistance) const {
    std::optional<ShapeHit> hit;
    if (IsConvex()) {
        // Clips the ray by each plane: it enters at the last plane that it crosses inwards and
        // leaves at the first that it crosses outwards. For a body from x = -1 to 1 and a ray from
        // x = 5 towards -x, enter is 4 and leave is 6. A start inside makes enter negative, which
        // gives no hit.
        float enter = -std::numeric_limits<float>::infinity(), leave = maxDistance;
        const Plane* entered = nullptr;
        for (const Plane& plane : _planes) {
            const float height = plane.DistanceTo(ray.origin), rise = glm::dot(plane.normal, ray.direction);
            if (rise == 0) {
                if (height > 0) return hit;
            } else if (rise > 0) {
                leave = std::min(leave, -height / rise);
            } else if (-height / rise > enter) {
                enter = -height / rise;
                entered = &plane;
            }
        }
        if (entered && enter >= 0 && enter <= leave) hit = {enter, entered->normal};
        return hit;
    }

    _tree.Along(ray, 0, maxDistance, [&](int triangle) {
        // Neighbouring triangles see their common edge with opposite signs, so no ray slips between them.
        const vec3 a = _corners[triangle * 3] - ray.origin, b = _corners[triangle * 3 + 1] - ray.origin,
                   c = _corners[triangle * 3 + 2] - ray.origin;
        const float onA = glm::dot(ray.direction, glm::cross(b, c)), onB = glm::dot(ray.direction, glm::cross(c, a)),
                    onC = glm::dot(ray.direction, glm::cross(a, b));
        if (onA > 0 || onB > 0 || onC > 0) return;
        const vec3 normal = glm::cross(b - a, c - a);
        const float approach = glm::dot(ray.direction, normal);
        if (approach >= 0) return;
        const float distance = glm::dot(a, normal) / approach;
        if (distance < 0 || distance > maxDistance) return;
        // The tree reads this same variable, so a hit also spares the search whatever lies beyond
        // it.
        maxDistance = distance;
        hit = {distance, normal};
    });
    return hit;
}

}  // namespace engine
