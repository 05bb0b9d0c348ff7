#include "game/duel/shots/bullets.h"

#include "engine/base/register.h"

namespace game::Legacy {

REGISTER(Bullets)

}  // namespace game::Legacy
