/*
 * Gives a scene object's settings, velocities and impulses access to its Bullet body. Enabling
 * makes the simulation's record of the body and disabling drops it, so without a record the
 * setters only store values and impulses do nothing. Changed settings mark the record as stale,
 * and the next access or physics step rebuilds the body.
 */
#include "engine/physics/rigidbody.h"

#include "engine/base/register.h"
#include "engine/physics/physics_world.h"
#include "engine/physics/simulation.h"
#include "engine/scene/scene_object.h"

namespace engine {

REGISTER(Rigidbody)
void Rigidbody::Describe(Fields<Rigidbody>& fields) {
    fields("mass", &Rigidbody::_mass);
    fields("drag", &Rigidbody::_drag);
    fields("angularDrag", &Rigidbody::_angularDrag);
    fields("isKinematic", &Rigidbody::_isKinematic);
}

// Both are defined here because the header only declares `SimulatedBody`, which the unique_ptr
// must be able to delete.
Rigidbody::Rigidbody() = default;
Rigidbody::~Rigidbody() = default;

void Rigidbody::OnEnable() { PhysicsWorld::Current()._simulation->Add(*this); }
void Rigidbody::OnDisable() { PhysicsWorld::Current()._simulation->Remove(*this); }

void Rigidbody::SetKinematic(bool isKinematic) {
    if (_isKinematic == isKinematic) return;
    _isKinematic = isKinematic;
    MarkStale();
}
void Rigidbody::SetCollides(bool collides) {
    if (_collides == collides) return;
    _collides = collides;
    MarkStale();
}
void Rigidbody::SetMass(float mass) {
    _mass = mass;
    MarkStale();
}
void Rigidbody::SetDrag(float drag, float angularDrag) {
    _drag = drag;
    _angularDrag = angularDrag;
    MarkStale();
}
// Several changes in a row cost one rebuild.
void Rigidbody::MarkStale() {
    if (_simulated) _simulated->isStale = true;
}

// This can do real work: pending changes of colliders, place and settings are applied before the
// body is handed out.
btRigidBody* Rigidbody::Get() const {
    return _simulated ? &PhysicsWorld::Current()._simulation->Get(const_cast<Rigidbody&>(*this)) : nullptr;
}
btRigidBody* Rigidbody::Wake() const {
    btRigidBody* body = _isKinematic ? nullptr : Get();
    if (body) body->activate();
    return body;
}

vec3 Rigidbody::GetVelocity() const {
    const btRigidBody* body = _isKinematic ? nullptr : Get();
    return body ? FromBullet(body->getLinearVelocity()) : vec3(0);
}
void Rigidbody::SetVelocity(const vec3& velocity) {
    if (btRigidBody* body = Wake()) body->setLinearVelocity(ToBullet(velocity));
}
vec3 Rigidbody::GetAngularVelocity() const {
    const btRigidBody* body = _isKinematic ? nullptr : Get();
    // Bullet counts in radians, this class in degrees.
    return body ? glm::degrees(FromBullet(body->getAngularVelocity())) : vec3(0);
}
void Rigidbody::SetAngularVelocity(const vec3& velocity) {
    if (btRigidBody* body = Wake()) body->setAngularVelocity(ToBullet(glm::radians(velocity)));
}

void Rigidbody::AddImpulse(const vec3& impulse) {
    if (btRigidBody* body = Wake()) body->applyCentralImpulse(ToBullet(impulse));
}
// Bullet wants the lever from the centre of mass: a point at (0,2,0) with the centre at (0,1,0)
// gives (0,1,0).
void Rigidbody::AddImpulseAt(const vec3& impulse, const vec3& point) {
    if (btRigidBody* body = Wake())
        body->applyImpulse(ToBullet(impulse), ToBullet(point) - body->getCenterOfMassPosition());
}
void Rigidbody::AddTorqueImpulse(const vec3& impulse) {
    if (btRigidBody* body = Wake()) body->applyTorqueImpulse(ToBullet(impulse));
}

vec3 Rigidbody::GetCenterOfMass() const {
    const btRigidBody* body = Get();
    return body ? FromBullet(body->getCenterOfMassPosition()) : GetTransform().GetPosition();
}

bool Rigidbody::IsAsleep() const {
    const btRigidBody* body = Get();
    return !body || !body->isActive();
}
void Rigidbody::Sleep() {
    // `Wake` applies pending changes first. Left for later, they would wake the body again in the
    // next step.
    if (btRigidBody* body = Wake()) {
        body->setLinearVelocity({0, 0, 0});
        body->setAngularVelocity({0, 0, 0});
        body->forceActivationState(ISLAND_SLEEPING);
    }
}
void Rigidbody::WakeUp() { Wake(); }

}  // namespace engine
