// How previews fill the screens of the weekly league. A player who has no league yet is given one.
#include "engine/application.h"
#include "engine/scene/scene_object.h"
#include "game/screens/leagues/league_change_place_screen.h"
#include "game/screens/leagues/leagues_screen.h"
#include "game/screens/leagues/leagues_up_screen.h"
#include "playtest/game/screen_preview.h"

namespace playtest {
namespace {

using namespace game;

// The screens read the league when they are enabled, so a new league needs a new showing.
LeaguesManager& ProvideLeague(UiElement& screen) {
    auto& leagues = Application::Current().container->Get<LeaguesManager>();
    if (leagues.SaveLeaguesData()) return leagues;
    leagues.GenerateNewLeague({}, false);
    for (const auto& child : screen.GetObject().GetChildren()) {
        if (!child->IsActive()) continue;
        child->SetActive(false);
        child->SetActive(true);
    }
    return leagues;
}

const ScreenFiller tableFiller(TypeOf<LeaguesScreen>(),
                               [](UiElement& screen, const std::string&) { ProvideLeague(screen); });

const ScreenFiller climbFiller(TypeOf<LeagueChangePlaceScreen>(), [](UiElement& screen, const std::string&) {
    constexpr int32_t PlacesGained = 8;
    SaveLeagueData& record = *ProvideLeague(screen).SaveLeaguesData();
    const int32_t index = record.GetPlayerIndex(), last = static_cast<int32_t>(record.Members.size()) - 1;
    static_cast<LeagueChangePlaceScreen&>(screen).ShowResult(0, index, std::min(index + PlacesGained, last));
});

// "LeaguesUpScreen stay" shows a week without promotion.
const ScreenFiller endFiller(TypeOf<LeaguesUpScreen>(), [](UiElement& screen, const std::string& what) {
    const LeaguesManager& leagues = ProvideLeague(screen);
    const bool isLeagueUp = what != "stay";
    static_cast<LeaguesUpScreen&>(screen)
        .EndLeague(*leagues.GetCurrentLeagueData(), leagues.GetLeagueAfter(isLeagueUp), isLeagueUp)
        .Forget();
});

}  // namespace
}  // namespace playtest
