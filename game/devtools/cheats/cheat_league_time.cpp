/*
 * Puts the leagues on the chosen date in two steps: the manager takes the date first, then the
 * menu loads again.
 */
#include "game/devtools/cheats/cheat_league_time.h"

#include "engine/base/register.h"
#include "engine/scene/container.h"
#include "game/devtools/cheats/cheat_kinds.h"
#include "game/progression/leagues/leagues_manager.h"
#include "game/ui/loading/loading_manager.h"

namespace game {

void CheatDate::Describe(Fields<CheatDate>& fields) { FIELDS(year, month, day, hour); }

REGISTER(CheatLeagueTime)
void CheatLeagueTime::Describe(Fields<CheatLeagueTime>& fields) { FIELDS(IsDebugMode, CheatDate); }

void CheatLeagueTime::Use() {
    // Value is called even when IsDebugMode is false, so an impossible date throws before the
    // leagues or the loading are touched.
    _leaguesManager->SetCheatTime(IsDebugMode, CheatDate.Value());
    auto& loadingManager = _container->Get<LoadingManager>();
    loadingManager.Load(loadingManager.MetaLoadingData(), CheatLoadingSeconds).Forget();
}

}  // namespace game
