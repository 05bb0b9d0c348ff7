#include "game/duel/fighters/unit.h"

#include "engine/base/register.h"

namespace game::Legacy {

REGISTER(Unit)

}  // namespace game::Legacy
