#include "game/duel/gameplay_event_controller.h"

#include "engine/base/register.h"

namespace game::Legacy {

REGISTER(GameplayEventController)

}  // namespace game::Legacy
