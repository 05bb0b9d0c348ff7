#include "game/duel/view/camera_controller.h"

#include "engine/base/register.h"

namespace game::Legacy {

REGISTER(CameraController)

}  // namespace game::Legacy
