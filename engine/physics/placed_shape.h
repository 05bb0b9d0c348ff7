#pragma once
// The form of a collider at its place in the world, which rays and spheres are tested against exactly. All forms but a
// triangle surface are solid, and a ray or sphere that starts inside a solid form doesn't hit it.
#include <glm/mat3x3.hpp>

#include "engine/physics/collision_mesh.h"
#include "engine/space/rotation.h"

namespace engine {

class PlacedShape {
public:
    enum class Kind : uint8_t { None, Box, Round, Mesh };

    PlacedShape() = default;  // an empty shape, which nothing hits
    static PlacedShape Box(const vec3& center, const quat& rotation, const vec3& size);
    static PlacedShape Sphere(const vec3& center, float radius);
    // `height` runs along the rotation's up axis, from tip to tip.
    static PlacedShape Capsule(const vec3& center, const quat& rotation, float radius, float height);
    static PlacedShape Mesh(std::shared_ptr<const CollisionMesh> mesh, const vec3& position, const quat& rotation,
                            const vec3& scale);

    Bounds GetBounds() const;

    // The ray's direction has length 1.
    std::optional<ShapeHit> RayCast(const Ray& ray, float maxDistance) const;
    // The distance is that of the sphere's centre.
    std::optional<ShapeHit> SphereCast(const Ray& ray, float radius, float maxDistance) const;
    bool TouchesSphere(const vec3& center, float radius) const;

    // A box has no radius. A round shape is all that lies within the radius around a point or a line along y.
    Kind GetKind() const { return _kind; }
    float GetRadius() const { return _radius; }
    const vec3& GetHalf() const { return _half; }  // half the size, or the scale of a mesh
    const vec3& GetCenter() const { return _center; }
    const glm::mat3& GetAxes() const { return _axes; }
    const std::shared_ptr<const CollisionMesh>& GetMesh() const { return _mesh; }
    // True when the two shapes differ only in their place.
    bool HasFormOf(const PlacedShape& other, float tolerance) const;

private:
    PlacedShape(Kind kind, const vec3& center, const quat& rotation, const vec3& half, float radius);
    vec3 ToLocal(const vec3& direction) const;
    std::optional<ShapeHit> RayCastBox(const vec3& origin, const vec3& direction) const;
    std::optional<ShapeHit> RayCastRound(const vec3& origin, const vec3& direction) const;
    std::optional<ShapeHit> RayCastMesh(const vec3& origin, const vec3& direction, float maxDistance) const;

    Kind _kind = Kind::None;
    float _radius = 0;
    vec3 _half{0};
    vec3 _center{0};
    glm::mat3 _axes{1};
    std::shared_ptr<const CollisionMesh> _mesh;
};

}  // namespace engine
