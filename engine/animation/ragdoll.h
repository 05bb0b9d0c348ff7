#pragma once
#include <vector>

#include "engine/scene/component.h"
#include "engine/space/rotation.h"

namespace engine {

class Animated;
class Collider;
class Rigidbody;

// Lets a figure fall from its present pose. Physics then moves the bodies on its bones (content/figures/physical.json).
// Until then an animation moves the figure, and its bodies have no weight and touch nothing.
class Ragdoll : public Component {
    REFLECTED(Ragdoll, Component)
    static void Describe(Fields<Ragdoll>& fields);

public:
    // `velocity` is the speed with which the figure begins to fall, in metres per second.
    void Fall(const vec3& velocity = vec3(0));
    // Restores the pose from which it fell, and its animation goes on.
    void StandUp();
    // Gives an impulse, in newton seconds, to the body that is nearest to the point.
    void Push(const vec3& impulse, const vec3& point);
    // True when the fallen figure lies still.
    bool IsAtRest() const;

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnFixedUpdate() override;

private:
    struct Bone {
        Ref<Rigidbody> body;
        vec3 position{0};
        quat rotation{NoRotation};
    };
    void SetFalling(bool isFalling);

    Ref<Animated> _animation;
    bool _fallsAtOnce = false;
    std::vector<Bone> _bones;
    std::vector<Ref<Collider>> _colliders;
    bool _isFalling = false;
    float _fallingSeconds = 0, _calmSeconds = 0;
};

}  // namespace engine
