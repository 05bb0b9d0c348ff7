/*
 * Cancels the scale, position and rotation of the parents anew in each late update, since they may
 * have changed.
 */
#include "game/ui/previews/world_anchor.h"

#include "engine/base/register.h"
#include "engine/scene/transform.h"

namespace game {

REGISTER(WorldAnchor)

void WorldAnchor::Place() {
    Transform& transform = GetTransform();
    const glm::vec3 parentScale = transform.GetParent() ? transform.GetParent()->GetScale() : glm::vec3(1);
    // A parent flattened to zero on one axis has no inverse scale.
    if (parentScale.x * parentScale.y * parentScale.z == 0) return;
    // Under a canvas scaled to 0.01 the local scale becomes 100.
    transform.SetLocalScale(1.0f / parentScale);
    transform.SetPositionAndRotation(glm::vec3(0), glm::quat(1, 0, 0, 0));
}

}  // namespace game
