#include "game/duel/shots/collectables.h"

#include "engine/base/register.h"

namespace game::Legacy {

REGISTER(Collectables)

}  // namespace game::Legacy
