/*
 * Times tasks in two situations: many that sleep and wake again in the frame loop, and one that
 * awaits others which finish at once.
 */
#include <benchmark/benchmark.h>

#include "engine/application.h"
#include "engine/tasks/task.h"
#include "engine/tasks/waits.h"

namespace engine {
namespace {

Task<> WaitAgainAndAgain(double seconds) {
    for (;;) co_await Seconds(seconds);
}

// Each of the tasks is due once a second: 167 of them in a frame.
void WaitingTasks(benchmark::State& state) {
    Application application({});
    for (int i = 0; i < 10'000; ++i) {
        WaitAgainAndAgain(1).Forget();
        // A frame after every 167 tasks spreads the starts over 60 frames, so that later the
        // wake-ups don't all fall into one.
        if (i % 167 == 0) application.Frame();
    }
    for (auto _ : state) application.Frame();
}
BENCHMARK(WaitingTasks)->Name("frame_10000_waits")->Unit(benchmark::kMicrosecond);

Task<int> Add(int a, int b) { co_return a + b; }

Task<int> AddMany(benchmark::State* state) {
    int sum = 0;
    // The loop runs inside a single coroutine, so a pass costs one call of Add and its await.
    for (auto _ : *state) sum = co_await Add(sum, 1);
    co_return sum;
}

void FinishedTasks(benchmark::State& state) {
    int sum = AddMany(&state).GetResult();
    benchmark::DoNotOptimize(sum);
}
BENCHMARK(FinishedTasks)->Name("task_finished");

}  // namespace
}  // namespace engine
