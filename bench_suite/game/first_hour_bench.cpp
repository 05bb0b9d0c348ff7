#include <benchmark/benchmark.h>

#include <algorithm>
#include <limits>

#include "bench_suite/game/silent_driver.h"
#include "engine/device/window.h"
#include "engine/render/graphics.h"
#include "game/screens/wall/wall_screen.h"
#include "game/ui/framework/ui_manager.h"
#include "game/ui/loading/loading_screen.h"
#include "playtest/game/career/career.h"
#include "tests/temporary_folder.h"

namespace playtest {
namespace {

// Returns the seconds of the longest frame while a new player plays so long. Loading screens may take longer, and so may
// the wall's screen, which builds a wall at each show: see `wall_screen_open`.
double MeasureLongestFrame(Career& career, double playSeconds) {
    Phone& phone = career.GetPhone();
    double longest = 0;
    const auto onFrame = phone.OnFrame.Subscribe([&](double seconds) {
        if (seconds <= longest || phone.GetTime() > playSeconds) return;
        const auto& ui = phone.Get<game::UiManager>();
        if (!ui.ContainsUiElement<game::LoadingScreen>() && !ui.ContainsUiElement<game::WallScreen>())
            longest = seconds;
    });
    while (phone.GetTime() < playSeconds) career.PlayDay();
    return longest;
}

// The first hour, without drawing.
void FrameWorst(benchmark::State& state) {
    for (auto _ : state) {
        const TemporaryFolder saves(TemporaryFolder::InMemory);
        Career career(saves.path, 1);
        state.SetIterationTime(MeasureLongestFrame(career, 3600));
    }
}
BENCHMARK(FrameWorst)->Name("frame_worst")->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);

// The first ten minutes, with our own share of the drawing. The best of a few runs counts.
void FrameWorstDrawn(benchmark::State& state) {
    constexpr int Runs = 3;
    for (auto _ : state) {
        double best = std::numeric_limits<double>::infinity();
        for (int run = 0; run < Runs; ++run) {
            const TemporaryFolder saves(TemporaryFolder::InMemory);
            Career career(saves.path, 1);
            Window window({.title = "bench", .size = {540, 960}, .inMemory = true});
            Application& application = career.GetPhone().GetApplication();
            application.screen = window.GetScreen();
            application.graphics->Open();
            {
                const SilentDriver silence;
                best = std::min(best, MeasureLongestFrame(career, 600));
            }
            application.graphics->Close();
        }
        state.SetIterationTime(best);
    }
}
BENCHMARK(FrameWorstDrawn)->Name("frame_worst_drawn")->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace playtest
