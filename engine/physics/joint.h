#pragma once
// A joint holds the body of this object to another one, as a shoulder or a hip does. The body turns about the anchor
// within the limits, which count from the pose in which both were created. The two bodies don't collide with each
// other.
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
    // Axes are in the space of this object, and angles in degrees.
    struct Limits {
        vec3 axis{1, 0, 0};       // It twists about this axis, from lowTwist to highTwist.
        vec3 swingAxis{0, 1, 0};  // It swings about this one by swing1 each way, and about the third by swing2.
        float lowTwist = -20, highTwist = 70;
        float swing1 = 40, swing2 = 40;
        float stiffness = 0;  // how strongly it resists every turn, in newton metres

        static void Describe(Fields<Limits>& fields);
    };

    Joint();
    ~Joint() override;

    // Call this before the object is first activated.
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

    // The anchor and this object's rotation in the space of the other body, as both were created.
    vec3 _connectedAnchor{0};
    quat _connectedRotation{NoRotation};
    std::unique_ptr<btGeneric6DofSpring2Constraint> _constraint;  // exists while the joint is enabled
};

}  // namespace engine
