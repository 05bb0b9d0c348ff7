#pragma once
// The forms by which objects are hit, touched and held up. A collider moves, turns and grows with its object. With a
// Rigidbody on its object or above it belongs to that body; without one it stands still until somebody moves it.
//
// A trigger stops nothing. Whatever begins or ceases to touch it, OnTriggerEnter and OnTriggerExit are called after the
// fixed step with the other collider: for the components on the objects of both colliders and of their bodies. Parts of
// one body don't report each other. When solid colliders run into each other and at least one of them is moved by
// physics, OnCollisionEnter of the same components is called. A ghost is hit by rays and noticed by triggers, but
// nothing collides with it.
#include "engine/physics/collision_mesh.h"
#include "engine/physics/physics_material.h"
#include "engine/physics/placed_shape.h"
#include "engine/scene/component.h"

namespace engine {

class Collider;
class Mesh;
class Rigidbody;
struct SimulatedCollider;

// Two solid colliders have run into each other. The object is valid during the call that reports it.
struct Collision {
    Collider& collider;  // the one that belongs to the receiver
    Collider& other;
    vec3 point;
    vec3 normal;    // points away from `other`
    float impulse;  // how strongly they pushed each other apart, in newton seconds
};

class Collider : public Component {
    REFLECTED(Collider, Component)
    static void Describe(Fields<Collider>& fields);

public:
    Collider();
    ~Collider() override;

    bool IsTrigger() const { return _isTrigger; }
    void SetTrigger(bool isTrigger);
    bool IsGhost() const { return _isGhost; }
    void SetGhost(bool isGhost);
    PhysicsMaterial* GetMaterial() const { return _material.Get(); }

    // The body that it belongs to, or null for a fixed collider.
    Rigidbody* GetRigidbody() const;
    Bounds GetBounds() const { return Place().GetBounds(); }  // in the world

protected:
    virtual PlacedShape Place() const = 0;
    void MarkChanged();  // Derived classes call it after a change of their form.

    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;
    void OnMoved() override;

private:
    friend class PhysicsWorld;
    friend class Simulation;

    bool _isTrigger = false;
    bool _isGhost = false;
    Ref<PhysicsMaterial> _material;

    // The PhysicsWorld keeps these.
    int _number = -1;      // the index in its list of colliders, which may change
    uint64_t _joined = 0;  // grows with each collider that joins the world, and never changes
    bool _isChanged = false;
    bool _isUnsimulated = false;
    PlacedShape _shape;  // as of the last query
    std::unique_ptr<SimulatedCollider> _simulated;
};

class BoxCollider : public Collider {
    REFLECTED(BoxCollider, Collider)
    static void Describe(Fields<BoxCollider>& fields);

public:
    // In the space of the object.
    const vec3& GetCenter() const { return _center; }
    const vec3& GetSize() const { return _size; }
    void SetBox(const vec3& center, const vec3& size);

protected:
    PlacedShape Place() const override;

private:
    vec3 _center{0};
    vec3 _size{1};
};

// A sphere stays round under an uneven scale, of which only the greatest of the three counts.
class SphereCollider : public Collider {
    REFLECTED(SphereCollider, Collider)
    static void Describe(Fields<SphereCollider>& fields);

public:
    const vec3& GetCenter() const { return _center; }
    float GetRadius() const { return _radius; }
    void SetSphere(const vec3& center, float radius);

protected:
    PlacedShape Place() const override;

private:
    vec3 _center{0};
    float _radius = 0.5f;
};

class CapsuleCollider : public Collider {
    REFLECTED(CapsuleCollider, Collider)
    static void Describe(Fields<CapsuleCollider>& fields);

public:
    enum class Axis : uint8_t { X, Y, Z };

    const vec3& GetCenter() const { return _center; }
    float GetRadius() const { return _radius; }
    float GetHeight() const { return _height; }  // from tip to tip
    void SetCapsule(const vec3& center, float radius, float height, Axis axis = Axis::Y);

protected:
    PlacedShape Place() const override;

private:
    vec3 _center{0};
    float _radius = 0.5f;
    float _height = 2;
    Axis _axis = Axis::Y;
};

// The surface of a mesh, met on its front side only, or the convex body around it. A surface can't be part of a body
// that moves by itself.
class MeshCollider : public Collider {
    REFLECTED(MeshCollider, Collider)
    static void Describe(Fields<MeshCollider>& fields);

public:
    Mesh* GetMesh() const { return _mesh.Get(); }
    bool IsConvex() const { return _isConvex; }
    // Call it again after a change of the mesh. Without a mesh nothing is hit.
    void SetMesh(Mesh* mesh, bool isConvex = false);

protected:
    void OnEnable() override;
    PlacedShape Place() const override;

private:
    void MakeForm();

    Ref<Mesh> _mesh;
    bool _isConvex = false;
    std::shared_ptr<const CollisionMesh> _form;  // made of the mesh
};

}  // namespace engine
