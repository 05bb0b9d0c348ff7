// The weekly league in the real menu, headless.
#include <benchmark/benchmark.h>

#include <limits>

#include "bench_suite/game/menu.h"
#include "game/screens/leagues/league_change_place_screen.h"

namespace game {
namespace {

// A day passes for the hundred members of a league, and they are ranked. All of them are generated members: for the
// player the manager also schedules reminders, which would measure the disk.
void LeagueRank(benchmark::State& state) {
    Menu menu;
    auto& leagues = Application::Current().container->Get<LeaguesManager>();
    leagues.GenerateNewLeague({}, false);
    leagues.SaveLeaguesData()->Members.back() = leagues.SaveLeaguesData()->Members.front();
    for (auto _ : state) {
        leagues.SetCheatTime(true, leagues.GetNow() + TimeSpan::FromDays(1));
        leagues.CalculateMembersCups();
        benchmark::DoNotOptimize(leagues.SaveLeaguesData()->GetRanking());
    }
}
BENCHMARK(LeagueRank)->Name("league_rank")->Iterations(2000)->Unit(benchmark::kMicrosecond);

// The longest frame while the screen of a change of place builds its hundred rows, in the best of a few runs.
void LeagueList100(benchmark::State& state) {
    constexpr int Runs = 3;
    const Type& screen = TypeOf<LeagueChangePlaceScreen>();
    for (auto _ : state) {
        double best = std::numeric_limits<double>::max();
        for (int run = 0; run < Runs; ++run) {
            Menu menu;
            menu.ui().GetConfig().GetUiElementParameters(screen).Contract.GetAssetReference().Load();
            best = std::min(best, menu.Open(screen));
        }
        state.SetIterationTime(best);
    }
}
BENCHMARK(LeagueList100)->Name("league_list_100")->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace game
