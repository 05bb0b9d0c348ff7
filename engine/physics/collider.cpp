/*
 * Turns the settings of a collider and the transform of its object into a placed shape for the
 * physics world. Setters and movement only mark the collider as changed; the world calls Place
 * later, when it refreshes. Enabling registers the collider, disabling leaves it registered, and
 * destruction takes it out.
 */
#include "engine/physics/collider.h"

#include "engine/base/register.h"
#include "engine/physics/physics_world.h"
#include "engine/physics/rigidbody.h"
#include "engine/physics/simulation.h"
#include "engine/render/mesh.h"
#include "engine/scene/scene_object.h"

namespace engine {

REGISTER(PhysicsMaterial)
void PhysicsMaterial::Describe(Fields<PhysicsMaterial>& fields) { FIELDS(friction, bounciness); }

REGISTER(Collider)
void Collider::Describe(Fields<Collider>& fields) {
    fields("isTrigger", &Collider::_isTrigger);
    fields("isGhost", &Collider::_isGhost);
    fields("material", &Collider::_material);
}

Collider::Collider() = default;
// Defined here because the unique_ptr to SimulatedCollider needs the complete type to delete it,
// and the header only declares that type.
Collider::~Collider() = default;

void Collider::SetTrigger(bool isTrigger) {
    _isTrigger = isTrigger;
    MarkChanged();
}

void Collider::SetGhost(bool isGhost) {
    _isGhost = isGhost;
    MarkChanged();
}

Rigidbody* Collider::GetRigidbody() const { return GetObject().GetComponentInParents<Rigidbody>(); }

// A change made while disabled needs no mark, because Add marks the collider when it is enabled.
void Collider::MarkChanged() {
    if (IsActiveAndEnabled()) PhysicsWorld::Current().MarkChanged(*this);
}

void Collider::OnEnable() { PhysicsWorld::Current().Add(*this); }
// Calls the world directly, past the test for being enabled in the collider's own MarkChanged. The
// collider keeps its number, and queries skip it while it is disabled.
void Collider::OnDisable() { PhysicsWorld::Current().MarkChanged(*this); }
void Collider::OnDestroy() { PhysicsWorld::Current().Remove(*this); }
void Collider::OnMoved() { MarkChanged(); }

REGISTER(BoxCollider)
void BoxCollider::Describe(Fields<BoxCollider>& fields) {
    fields("center", &BoxCollider::_center);
    fields("size", &BoxCollider::_size);
}

void BoxCollider::SetBox(const vec3& center, const vec3& size) {
    _center = center;
    _size = size;
    MarkChanged();
}

PlacedShape BoxCollider::Place() const {
    const Transform& place = GetTransform();
    return PlacedShape::Box(place.ToWorld(_center), place.GetRotation(), _size * place.GetScale());
}

REGISTER(SphereCollider)
void SphereCollider::Describe(Fields<SphereCollider>& fields) {
    fields("center", &SphereCollider::_center);
    fields("radius", &SphereCollider::_radius);
}

void SphereCollider::SetSphere(const vec3& center, float radius) {
    _center = center;
    _radius = radius;
    MarkChanged();
}

PlacedShape SphereCollider::Place() const {
    const vec3 scale = glm::abs(GetTransform().GetScale());
    // The absolute scale keeps the radius from turning negative on a mirrored object: radius 0.5
    // under scale (1, -3, 2) becomes 1.5.
    return PlacedShape::Sphere(GetTransform().ToWorld(_center), _radius * std::max({scale.x, scale.y, scale.z}));
}

REGISTER(CapsuleCollider)
void CapsuleCollider::Describe(Fields<CapsuleCollider>& fields) {
    fields("center", &CapsuleCollider::_center);
    fields("radius", &CapsuleCollider::_radius);
    fields("height", &CapsuleCollider::_height);
    fields("axis", &CapsuleCollider::_axis);
}

void CapsuleCollider::SetCapsule(const vec3& center, float radius, float height, Axis axis) {
    _center = center;
    _radius = radius;
    _height = height;
    _axis = axis;
    MarkChanged();
}

PlacedShape CapsuleCollider::Place() const {
    const Transform& place = GetTransform();
    const vec3 scale = glm::abs(place.GetScale());
    const int along = static_cast<int>(_axis);
    vec3 axis(0);
    axis[along] = 1;
    // The shape stands along WorldUp until it is turned to the chosen axis. The scale along that
    // axis stretches the height, and the greater of the other two widens the radius: radius 0.5
    // and height 2 along Y under scale (1, 3, 2) become 1 and 6.
    return PlacedShape::Capsule(place.ToWorld(_center), place.GetRotation() * FromToRotation(WorldUp, axis),
                                _radius * std::max(scale[(along + 1) % 3], scale[(along + 2) % 3]),
                                _height * scale[along]);
}

REGISTER(MeshCollider)
void MeshCollider::Describe(Fields<MeshCollider>& fields) {
    fields("mesh", &MeshCollider::_mesh);
    fields("isConvex", &MeshCollider::_isConvex);
}

void MeshCollider::SetMesh(Mesh* mesh, bool isConvex) {
    _mesh = mesh;
    _isConvex = isConvex;
    MakeForm();
    MarkChanged();
}

void MeshCollider::OnEnable() {
    // Fields can be filled without SetMesh, so the form may still have to be made here, before the
    // world asks for the shape.
    if (!_form) MakeForm();
    Collider::OnEnable();
}

void MeshCollider::MakeForm() {
    _form = nullptr;
    if (!_mesh) return;
    const MeshData& data = _mesh->GetData();
    std::vector<uint32_t> indices;
    // The submeshes become one list of triangles. The convex form needs only the positions.
    for (const auto& submesh : data.submeshes) indices.insert(indices.end(), submesh.begin(), submesh.end());
    _form = _isConvex ? CollisionMesh::Convex(data.positions) : CollisionMesh::Triangles(data.positions, indices);
}

PlacedShape MeshCollider::Place() const {
    const Transform& place = GetTransform();
    return PlacedShape::Mesh(_form, place.GetPosition(), place.GetRotation(), place.GetScale());
}

}  // namespace engine
