#include <benchmark/benchmark.h>

#include <algorithm>

#include "game/screens/wall/wall_screen.h"
#include "game/ui/framework/ui_manager.h"
#include "game/ui/loading/loading_screen.h"
#include "playtest/game/career/career.h"
#include "tests/temporary_folder.h"

namespace playtest {
namespace {

// The longest frame of a new player's first hour, without drawing. Loading screens may take longer, and so may the
// wall's screen, which builds a wall at each show: see `wall_screen_open`.
void FrameWorst(benchmark::State& state) {
    constexpr double Hour = 3600;
    for (auto _ : state) {
        const TemporaryFolder saves(TemporaryFolder::InMemory);
        Career career(saves.path, 1);
        Phone& phone = career.GetPhone();
        double longest = 0;
        const auto onFrame = phone.OnFrame.Subscribe([&](double seconds) {
            if (seconds <= longest || phone.GetTime() > Hour) return;
            const auto& ui = phone.Get<game::UiManager>();
            if (!ui.ContainsUiElement<game::LoadingScreen>() && !ui.ContainsUiElement<game::WallScreen>())
                longest = seconds;
        });
        while (phone.GetTime() < Hour) career.PlayDay();
        state.SetIterationTime(longest);
    }
}
BENCHMARK(FrameWorst)->Name("frame_worst")->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace playtest
