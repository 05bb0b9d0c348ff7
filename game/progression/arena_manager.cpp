/*
 * Registers ArenaManager, whose methods are all defined in its header.
 */
#include "game/progression/arena_manager.h"

#include "engine/base/register.h"

namespace game {
REGISTER(ArenaManager)
}  // namespace game
