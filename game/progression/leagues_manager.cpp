#include "game/progression/leagues_manager.h"

#include "engine/base/register.h"

namespace game {
REGISTER(LeagueData)
REGISTER(LeaguesManager)
}  // namespace game
