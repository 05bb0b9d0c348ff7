/*
 * Registers ProgressManager, whose methods are all defined in the header.
 */
#include "game/progression/progress_manager.h"

#include "engine/base/register.h"

namespace game {
REGISTER(ProgressManager)
}  // namespace game
