#pragma once
#include "engine/scene/component.h"
#include "engine/scene/transform.h"
#include "game/names.h"

namespace game {

// Keeps its object, usually a camera, at a fixed offset from a target. Without a target it leaves the object alone.
class FollowCamera : public Component {
    REFLECTED(FollowCamera, Component)
    static void Describe(Fields<FollowCamera>& fields);

public:
    Ref<Transform> follow;
    glm::vec3 offset{0, 0, -5};  // metres, along the axes of the world

protected:
    void OnLateUpdate() override;
};

}  // namespace game
