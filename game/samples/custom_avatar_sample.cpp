#include "engine/base/register.h"
#include "engine/scene/component.h"
#include "game/screens/profile/avatars_manager.h"

namespace game {

// This component switches the custom avatar on, which the game itself leaves off.
class CustomAvatarSample : public Component {
    REFLECTED(CustomAvatarSample, Component)

    void Construct(AvatarsManager& avatarsManager) { avatarsManager.AvatarEnabled = true; }
};

REGISTER(CustomAvatarSample)

}  // namespace game
