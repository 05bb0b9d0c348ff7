#pragma once
// Makes an object fall, be pushed and collide, together with all solid colliders on it and below it. A kinematic body
// goes only where its transform is put and pushes others aside; one that isn't moves its transform after each step.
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

    // What was kinematic starts at rest.
    void SetKinematic(bool isKinematic);
    bool IsKinematic() const { return _isKinematic; }
    // A body that doesn't collide passes through everything and pushes nothing. Rays and triggers still meet it.
    void SetCollides(bool collides);
    void SetMass(float mass);
    // How quickly it loses speed and spin by itself, per second.
    void SetDrag(float drag, float angularDrag);

    // Metres per second, and degrees per second about each axis of the world. Zero and without effect while kinematic.
    vec3 GetVelocity() const;
    void SetVelocity(const vec3& velocity);
    vec3 GetAngularVelocity() const;
    void SetAngularVelocity(const vec3& velocity);

    // At once, in newton seconds; without effect on a kinematic body. Wakes it.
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

    void MarkStale();           // after a change of its settings
    btRigidBody* Get() const;   // in line with its transform and colliders; none while inactive
    btRigidBody* Wake() const;  // none while it is kinematic, too

    float _mass = 1;
    float _drag = 0;
    float _angularDrag = 0.05f;
    bool _isKinematic = false;
    bool _collides = true;
    std::unique_ptr<SimulatedBody> _simulated;
};

}  // namespace engine
