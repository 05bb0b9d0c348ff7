#include "game/duel/player_hiding.h"

#include "engine/base/register.h"

namespace game::Legacy {

REGISTER(PlayerHiding)

}  // namespace game::Legacy
