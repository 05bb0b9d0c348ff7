#include "game/duel/game_manager.h"

#include "engine/base/register.h"

namespace game::Legacy {

REGISTER(GameManager)

}  // namespace game::Legacy
