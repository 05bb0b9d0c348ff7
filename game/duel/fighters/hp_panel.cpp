#include "game/duel/fighters/hp_panel.h"

#include "engine/base/register.h"

namespace game::Legacy {

REGISTER(HPPanel)

}  // namespace game::Legacy
