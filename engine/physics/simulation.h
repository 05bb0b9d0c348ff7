#pragma once
// The part of the physics world that uses Bullet: it moves the bodies and finds contacts. Only the .cpp files of this
// folder include this header.
#include <btBulletDynamicsCommon.h>

#include <map>
#include <memory>
#include <vector>

#include "engine/base/object.h"
#include "engine/physics/placed_shape.h"

namespace engine {

inline btVector3 ToBullet(const vec3& v) { return {v.x, v.y, v.z}; }
inline btQuaternion ToBullet(const quat& q) { return {q.x, q.y, q.z, q.w}; }
inline vec3 FromBullet(const btVector3& v) { return {v.x(), v.y(), v.z()}; }
inline quat FromBullet(const btQuaternion& q) { return {q.w(), q.x(), q.y(), q.z()}; }

class Collider;
class Joint;
class PhysicsMaterial;
class PhysicsWorld;
class Rigidbody;

// Belongs to a collider.
struct SimulatedCollider {
    std::shared_ptr<btCollisionShape> form;  // Bullet's copy of `shape`, without its place
    PlacedShape shape;
    btTransform place;                         // in the world, or in its body
    std::unique_ptr<btCollisionObject> fixed;  // exists while it is solid and has no body
    Ref<Rigidbody> body;                       // the body that it is a part of, or none
    const PhysicsMaterial* material = nullptr;
    int changedInStep = 0;
};

// Belongs to an active body.
struct SimulatedBody {
    std::unique_ptr<btRigidBody> body;
    std::unique_ptr<btCompoundShape> shape;
    std::vector<Collider*> parts;                          // the colliders of the shape; null for a removed one
    std::vector<std::shared_ptr<btCollisionShape>> forms;  // of the parts
    bool isStale = true;                                   // the parts or the settings have changed

    vec3 center{0};  // the centre of mass, in metres along the object's axes
    vec3 position{0};
    quat rotation{NoRotation};
    uint32_t version = 0;  // the transform's version that goes with this position and rotation
};

// Two colliders that touch, in the order in which they joined the world.
struct Contact {
    Ref<Collider> first, second;
    bool isTrigger = false;
    vec3 point{0};
    vec3 normal{0};  // toward the first
    float impulse = 0;
};

class Simulation {
public:
    explicit Simulation(PhysicsWorld& world);
    ~Simulation();

    struct Changes {
        std::vector<Contact> ended, begun;
    };
    Changes Step(float seconds);

    void Add(Rigidbody& body);
    void Remove(Rigidbody& body);
    // Brings Bullet's body in line with the colliders and the transform, and returns it.
    btRigidBody& Get(Rigidbody& body);

    void Add(Joint& joint) { _joints.push_back(&joint); }
    void Remove(Joint& joint);
    void Remove(Collider& collider);

private:
    using Contacts = std::map<std::pair<uint64_t, uint64_t>, Contact>;

    static btDefaultCollisionConstructionInfo GetPools();
    void RefreshColliders();
    void Refresh(Collider& collider);
    void RemoveFixed(SimulatedCollider& collider);
    void WakeAround(const btCollisionObject& object);

    void Refresh(Rigidbody& body);
    void Build(Rigidbody& body);
    void MoveObjects();

    void Refresh(Joint& joint);
    void Release(Joint& joint);
    void ReleaseJointsOf(Rigidbody& body);

    void FindContacts(Contacts& found);
    void FindTriggerContacts(Contacts& found);
    bool AreTouching(Collider& a, Collider& b);

    PhysicsWorld& _world;
    btDefaultCollisionConfiguration _configuration{GetPools()};
    btCollisionDispatcher _dispatcher{&_configuration};
    btDbvtBroadphase _broadphase;
    btSequentialImpulseConstraintSolver _solver;
    btDiscreteDynamicsWorld _bullet{&_dispatcher, &_broadphase, &_solver, &_configuration};
    std::vector<Rigidbody*> _bodies;  // active ones
    std::vector<Joint*> _joints;      // active ones
    Contacts _contacts;               // after the last step
    int _step = 0;
};

}  // namespace engine
