// The player's first duel, fought by a finger that aims and fires.
#include <benchmark/benchmark.h>

#include <chrono>
#include <filesystem>

#include "engine/application.h"
#include "engine/content/content.h"
#include "engine/content/content_folder.h"
#include "engine/scene/container.h"
#include "engine/ui/ui.h"
#include "game/duel/game_manager.h"
#include "game/services/scene_data/data_manager.h"
#include "game/startup/game_scope.h"
#include "playtest/script/finger_script.h"

namespace game {
namespace {

using playtest::FingerScript;

constexpr int Frames = 60 * 60;  // a minute

// Seconds that a minute of the duel takes, from its first phase on.
double FightForAMinute() {
    // The folder lies in memory, so the disk's speed doesn't enter the result.
    const std::filesystem::path folder = "/dev/shm/parapet_duel_bench";
    // Clears what an earlier call left. The library calls this function many times in one process
    // with the same path, and each minute must begin from the same empty folder.
    std::filesystem::remove_all(folder);
    Application application{{.data = folder, .content = GetContentFolder()}};
    Content::Load<GameScope>("game_scope").Build();
    auto& dataManager = application.container->Get<DataManager>();
    while (!dataManager.GetData<Legacy::GameManager>("GameManager")) application.Frame();

    // Declared after the application, so the script is retired first when the function returns.
    const std::unique_ptr<FingerScript, Retirer> fingers(
        new FingerScript("fingers", "repeat\naim Opponent/Figure/Hips/Spine/Chest 3\nuntil Nobody 100", {}));
    const auto fight = fingers->Play();
    // The clock starts only here: building the game and waiting for its manager stay out of the
    // result.
    const auto start = std::chrono::steady_clock::now();
    for (int i = 0; i < Frames; ++i) application.Frame();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

void DuelWhole(benchmark::State& state) {
    for (auto _ : state) state.SetIterationTime(FightForAMinute());
}
BENCHMARK(DuelWhole)->Name("duel_whole")->UseManualTime()->Unit(benchmark::kMillisecond);

void DuelFrame(benchmark::State& state) {
    // A minute that took 1.8 seconds gives 1.8 / 3600, or 500 microseconds a frame.
    for (auto _ : state) state.SetIterationTime(FightForAMinute() / Frames);
}
// The count is fixed because the library would otherwise choose it from the small reported time
// and play the whole minute hundreds of times.
BENCHMARK(DuelFrame)->Name("duel_frame")->UseManualTime()->Iterations(5)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace game
