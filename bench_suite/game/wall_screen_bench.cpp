#include <benchmark/benchmark.h>

#include "bench_suite/game/menu.h"
#include "engine/input/input.h"
#include "game/screens/wall/preview/wall_preview.h"
#include "game/screens/wall/wall_screen.h"
#include "game/screens/wall/wall_screen_view.h"
#include "game/wall_meta/wall_manager.h"

namespace game {
namespace {

// One whole frame of the menu, without drawing, while a finger drags a wall whose twenty slots all show their tags.
void WallScreenDrag(benchmark::State& state) {
    Menu menu;
    menu.Get<WallManager>().CheatSetAll(1);
    menu.Play("open WallScreen\n wait 1");
    WallPreview& preview = WallScreenView::Current()->Preview();
    preview.SetView(1.5f, vec2(0));
    const int drawnBefore = preview.RenderCount();
    float angle = 0;
    for (auto _ : state) {
        angle += 0.1f;
        const vec2 finger(270 + 150 * std::sin(angle), 450 + 40 * std::cos(angle));
        menu.Get<Input>().Feed(FingerSample{.touching = true, .position = finger});
        menu.Frame();
    }
    if (preview.RenderCount() - drawnBefore < state.iterations() / 2) state.SkipWithError("The wall did not move.");
}
BENCHMARK(WallScreenDrag)->Name("wall_screen_drag")->Iterations(2000)->Unit(benchmark::kMillisecond);

// The longest frame while the screen opens with a whole wall of this level. The best of a few runs counts.
void WallScreenOpen(benchmark::State& state) {
    constexpr int Runs = 10;
    Menu menu;
    menu.Get<WallManager>().CheatSetAll(static_cast<int>(state.range(0)));
    const Type& screen = TypeOf<WallScreen>();
    for (auto _ : state) {
        double best = 1;
        for (int run = 0; run < Runs; ++run) {
            best = std::min(best, menu.Open(screen));
            menu.Close(screen);
        }
        state.SetIterationTime(best);
    }
}
BENCHMARK(WallScreenOpen)
    ->Name("wall_screen_open")
    ->DenseRange(1, 5)
    ->UseManualTime()
    ->Iterations(1)
    ->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace game
