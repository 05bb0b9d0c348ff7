#include "game/duel/square_joystick.h"

#include "engine/base/register.h"

namespace game::Legacy {

REGISTER(SquareJoystick)

}  // namespace game::Legacy
