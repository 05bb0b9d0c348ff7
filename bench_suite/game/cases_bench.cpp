#include <benchmark/benchmark.h>

#include "bench_suite/game/menu.h"
#include "engine/base/format.h"
#include "game/screens/cases/new_open_case_screen.h"
#include "game/ui/buttons/button.h"

namespace game {
namespace {

// Returns the seconds of each frame, from the first show of the screen until it has gone. The player taps once a second.
std::vector<double> WatchOpening() {
    constexpr size_t FramesBetweenTaps = 60;
    Menu menu;
    std::vector<double> frames;
    auto start = std::chrono::steady_clock::now();
    UiElement* const screen = playtest::OpenScreen(&TypeOf<NewOpenCaseScreen>(), "LegendaryCase").GetResult();
    while (screen->GetContainer()) {
        if (frames.size() % FramesBetweenTaps == 0)
            for (const char* name : {"Cards/Swap", "Collect"})
                screen->GetObject().Find(name)->GetComponent<Button>()->OnPointerClick.Raise();
        menu.Frame();
        const auto end = std::chrono::steady_clock::now();
        frames.push_back(std::chrono::duration<double>(end - std::exchange(start, end)).count());
    }
    return frames;
}

// The longest frame of the richest opening, which may take 4 ms. All runs play alike, and each frame counts with its best
// run, so that a hiccup of the machine isn't taken for a slow frame.
void CaseFrame(benchmark::State& state) {
    constexpr int Runs = 5;
    for (auto _ : state) {
        std::vector<double> best = WatchOpening();
        for (int run = 1; run < Runs; ++run) {
            const std::vector<double> frames = WatchOpening();
            for (size_t i = 0; i < std::min(best.size(), frames.size()); ++i) best[i] = std::min(best[i], frames[i]);
        }
        const auto longest = std::ranges::max_element(best);
        state.SetIterationTime(*longest);
        state.SetLabel(Format("frame {0} of {1}", int(longest - best.begin()), int(best.size())));
    }
}
BENCHMARK(CaseFrame)->Name("case_frame")->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace game
