#pragma once
#include <vector>

#include "engine/scene/component.h"
#include "engine/space/rotation.h"

namespace engine {

class Animated;
class Collider;
class Rigidbody;

// Lets a figure fall: from the pose in which it is, by the bodies on its bones (figures/physical). Until then an
// animation moves it, and its bodies are without weight and touch nothing.
class Ragdoll : public Component {
    REFLECTED(Ragdoll, Component)
    static void Describe(Fields<Ragdoll>& fields);

public:
    // With the speed that the figure has, in metres per second.
    void Fall(const vec3& velocity = vec3(0));
    // Back to the pose from which it fell, and to its animation.
    void StandUp();
    // In newton seconds, at once; the body that is nearest to the point takes it.
    void Push(const vec3& impulse, const vec3& point);
    // Whether it lies still.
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
