#pragma once
// Holds the body of this object to another one as a shoulder or a hip does: it turns about the anchor, as far as the
// limits let it, counted from the pose in which both were created. The two bodies don't collide with each other.
#include <memory>

#include "engine/scene/component.h"
#include "engine/space/rotation.h"

class btGeneric6DofSpring2Constraint;

namespace engine {

class Rigidbody;

class Joint : public Component {
    REFLECTED(Joint, Component)
    static void Describe(Fields<Joint>& fields);

public:
    // All in the space of this object; angles in degrees.
    struct Limits {
        vec3 axis{1, 0, 0};       // about which it twists, from lowTwist to highTwist
        vec3 swingAxis{0, 1, 0};  // about which it swings by swing1 either way; about the third axis by swing2
        float lowTwist = -20, highTwist = 70;
        float swing1 = 40, swing2 = 40;
        float stiffness = 0;  // newton metres with which it resists every turn: muscles, rust

        static void Describe(Fields<Limits>& fields);
    };

    Joint();
    ~Joint() override;

    // Set up before the object is activated.
    void Connect(Rigidbody& body, const vec3& anchor, const Limits& limits);

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class Simulation;

    Ref<Rigidbody> _body;
    vec3 _anchor{0};
    Limits _limits;

    // Anchor and rotation of this object in the other one, when both were created.
    vec3 _connectedAnchor{0};
    quat _connectedRotation{NoRotation};
    std::unique_ptr<btGeneric6DofSpring2Constraint> _constraint;  // while it is at work
};

}  // namespace engine
