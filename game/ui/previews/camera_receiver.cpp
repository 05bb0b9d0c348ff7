/*
 * Registers both receivers; their code stands in the header.
 */
#include "game/ui/previews/camera_receiver.h"

namespace game {
REGISTER(CameraReceiver)
REGISTER(LookPointReceiver)
}  // namespace game
