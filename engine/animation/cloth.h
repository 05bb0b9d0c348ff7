#pragma once
#include <vector>

#include "engine/scene/component.h"
#include "engine/space/rotation.h"

namespace engine {

class Collider;

// Lets chains of bones swing: braids, straps, coat tails. A chain runs from a root bone through its first children.
// The root stays where it is, and every bone is turned towards the swinging end of the next one.
class Cloth : public Component {
    REFLECTED(Cloth, Component)
    static void Describe(Fields<Cloth>& fields);

public:
    std::vector<Ref<Transform>> rootBones;
    std::vector<Ref<Collider>> colliders;  // The cloth takes each of them for the largest ball within its bounds.

    // Starts the simulation anew from the resting pose. Call it after a change of the root bones.
    void Rebuild();

protected:
    void OnEnable() override { Rebuild(); }
    void OnLateUpdate() override;

private:
    struct Link {
        Ref<Transform> bone, end;
        quat rest;      // the local rotation of the bone
        vec3 position;  // the place of `end` in the world
        vec3 velocity{0};
    };

    vec3 PushOut(vec3 point) const;

    float _stiffness = 60;  // the pull towards the resting pose, in m/s² for each metre
    float _damping = 5;     // how fast a swing dies away, per second
    float _gravity = 9.8f;
    std::vector<Link> _links;  // parents come first
    bool _isPlaced = false;    // False until the ends have positions.
};

}  // namespace engine
