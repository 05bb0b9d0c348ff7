/*
 * Moves the object in the late update to the target's position plus the offset, leaving its
 * rotation alone.
 */
#include "game/ui/previews/follow_camera.h"

#include "engine/base/register.h"

namespace game {

REGISTER(FollowCamera)
void FollowCamera::Describe(Fields<FollowCamera>& fields) { FIELDS(follow, offset); }

void FollowCamera::OnLateUpdate() {
    if (follow) GetTransform().SetPosition(follow->GetPosition() + offset);
}

}  // namespace game
