#include "game/duel/magazine.h"

#include "engine/base/register.h"

namespace game::Legacy {

REGISTER(Magazine)

}  // namespace game::Legacy
