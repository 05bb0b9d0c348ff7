#pragma once
// A rigid body lets its object fall and collide, together with all solid colliders on and below the object. A kinematic
// body goes only where its transform is put, and pushes others aside. Any other body moves its transform in each step.
#include <memory>

#include "engine/scene/component.h"
#include "engine/space/math.h"

class btRigidBody;

namespace engine {

struct SimulatedBody;

// The acceleration of everything that falls, in metres per second squared.
inline constexpr vec3 Gravity{0, -9.81f, 0};

class Rigidbody : public Component {
    REFLECTED(Rigidbody, Component)
    static void Describe(Fields<Rigidbody>& fields);

public:
    Rigidbody();
    ~Rigidbody() override;

    // A body that stops being kinematic starts at rest.
    void SetKinematic(bool isKinematic);
    // A body that doesn't collide passes through everything and pushes nothing. Rays and triggers still meet it.
    void SetCollides(bool collides);
    void SetMass(float mass);
    // In a second, its speed falls by the factor exp(-drag), and its spin by exp(-angularDrag).
    void SetDrag(float drag, float angularDrag);

    // Metres per second, and degrees per second about each axis of the world. Zero and without effect while kinematic.
    vec3 GetVelocity() const;
    void SetVelocity(const vec3& velocity);
    vec3 GetAngularVelocity() const;
    void SetAngularVelocity(const vec3& velocity);

    // Impulses are in newton seconds. They act at once and wake the body. A kinematic one ignores them.
    void AddImpulse(const vec3& impulse);
    void AddImpulseAt(const vec3& impulse, const vec3& point);
    void AddTorqueImpulse(const vec3& impulse);

    vec3 GetCenterOfMass() const;  // in the world

    // A body that has come to rest sleeps until something touches it.
    bool IsAsleep() const;
    void Sleep();
    void WakeUp();

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class Simulation;

    void MarkStale();           // call it after a change of the settings
    btRigidBody* Get() const;   // the up-to-date body, or null while inactive
    btRigidBody* Wake() const;  // the same, but null for a kinematic body too

    float _mass = 1;
    float _drag = 0;
    float _angularDrag = 0.05f;
    bool _isKinematic = false;
    bool _collides = true;
    std::unique_ptr<SimulatedBody> _simulated;
};

}  // namespace engine
