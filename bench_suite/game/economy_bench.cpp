// What a player owns, and whom he meets, with the game's content.
#include <benchmark/benchmark.h>

#include <filesystem>

#include "engine/application.h"
#include "engine/base/clock.h"
#include "engine/content/content.h"
#include "engine/content/content_folder.h"
#include "game/core/ids/constants.h"
#include "game/devtools/report/support_report_config.h"
#include "game/devtools/report/support_report_manager.h"
#include "game/items/equipment/equipments_manager.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/progression/cases/cases_manager.h"
#include "game/progression/opponent_profiles/enemy_profile_manager.h"
#include "game/startup/game_scope.h"
#include "game/tasks/tasks_manager.h"
#include "game/tokens/tokens_manager.h"
#include "game/wall_meta/wall_manager.h"

namespace game {

// Gives each benchmark a game of its own. The order of the members matters: the folder is declared
// before the application, so it is removed only after the application has been destroyed and no
// longer uses it.
struct EconomyBench {
    struct Folder {
        ~Folder() { std::filesystem::remove_all(path); }
        const std::filesystem::path path = "/dev/shm/parapet_economy_bench";
    } folder;
    Application application{{.data = folder.path, .content = GetContentFolder()}};

    EconomyBench() { Content::Load<GameScope>("game_scope").Build(); }
    template <class Service>
    Service& Get() {
        return application.container->Get<Service>();
    }
};

static void inventory_add(benchmark::State& state) {
    EconomyBench bench;
    auto& inventories = bench.Get<InventoriesManager>();
    int32_t told = 0;
    // The handler writes to a local through a reference, so the subscription is declared after
    // that local and ends before it. It also ends before the bench, which owns the inventories.
    const Subscription subscription = inventories.OnItemAdded.Subscribe(
        [&](int32_t, int32_t, int32_t amount, const PlacementInfo&) { told += amount; });
    // Item 117 is among these, so the timed calls add to an item that has been added before, with
    // the other items in place.
    for (int32_t item = 1; item <= 200; ++item) inventories.AddItem(item, 1, {});
    for (auto _ : state) inventories.AddItem(117, 1, "item_open_case");
    // Makes the sum count as used, so the compiler can't drop the handler's work.
    benchmark::DoNotOptimize(told);
}
BENCHMARK(inventory_add);

static void case_open(benchmark::State& state) {
    EconomyBench bench;
    for (const int32_t token : {Constants::GetShotgunTokenId, Constants::GetRocketTokenId})
        bench.Get<TokensManager>().RegisterToken(token);
    auto& cases = bench.Get<CasesManager>();
    // One game serves all iterations, so each opening starts from the state that the earlier ones
    // left.
    for (auto _ : state) benchmark::DoNotOptimize(cases.OpenCaseSpecific(UID::Hash("GoldenCase")));
}
BENCHMARK(case_open)->Unit(benchmark::kMicrosecond);

// One line goes through the log into a run log that is full.
static void log_line(benchmark::State& state) {
    EconomyBench bench;
    const std::string line = "[SupportDiagnostics] Case queued; caseId=GoldenCase; queueCount=1";
    for (int count = 0; count < 5000; ++count) Log::Info(line);
    // Any other count, lower or higher, marks the run as failed, and the loop below then does no
    // iterations. A time taken with a partly filled log can't pass for a result.
    if (bench.Get<SupportReportManager>().Config().LogCollector->BufferedEntryCount() != 5000)
        state.SkipWithError("The run log isn't full.");
    for (auto _ : state) Log::Info(line);
}
BENCHMARK(log_line);

// The frame's share of the wall's manager, with a job on every slot.
static void wall_tick(benchmark::State& state) {
    EconomyBench bench;
    auto& wall = bench.Get<WallManager>();
    wall.CheatSetAll(1);
    for (int job = 0; job < 20; ++job) wall.CheatStartLongJob();
    // The jobs must outlast the loop. A thousand days at a sixtieth of a second per iteration are
    // more than five billion iterations, so no job runs out while the time is taken.
    for (const auto& job : wall.Jobs()) job->RemainingTicks = 1000 * TimeSpan::TicksPerDay;
    if (wall.JobCount() != 20) state.SkipWithError("The jobs didn't start.");
    for (auto _ : state) {
        // No frame of the application runs here, so the clock is moved by hand. The tick is called
        // directly, which keeps the rest of the game out of the measured time.
        bench.application.clock->Advance(1.0 / 60);
        wall.Tick();
    }
}
BENCHMARK(wall_tick);

// The worst case is measured: a daily and a main task count the token, and neither is ever done.
static void task_progress(benchmark::State& state) {
    EconomyBench bench;
    // Both kinds of tasks are set up before the loop, so that their creation isn't timed.
    bench.Get<DailyTasksManager>().ValidateTasksConfigCreation();
    bench.Get<MainTasksManager>().ValidateTasksConfigCreation();
    auto& tokens = bench.Get<TokensManager>();
    int amount = 1;
    for (auto _ : state) {
        tokens.RegisterToken(Constants::DealDamageRifle, amount);
        // The amounts go 1, -1, 1, -1, so their sum is 0 or 1 however many iterations the library
        // chooses. With a constant 1 it would grow with the run.
        amount = -amount;
    }
}
BENCHMARK(task_progress);

static void player_power(benchmark::State& state) {
    EconomyBench bench;
    const auto& equipments = bench.Get<EquipmentsManager>();
    for (auto _ : state) benchmark::DoNotOptimize(equipments.GetPlayerPower());
}
BENCHMARK(player_power);

static void profile_generate(benchmark::State& state) {
    EconomyBench bench;
    // Ten plays, passed in turn as true and false, give the arenas a history of five each before
    // the first profile is generated.
    for (int duel = 0; duel < 10; ++duel) bench.Get<ArenaManager>().IncreasePlaysAmount(duel % 2 == 0);
    auto& enemies = bench.Get<EnemyProfileManager>();
    for (auto _ : state) benchmark::DoNotOptimize(enemies.GenerateEnemyProfile());
}
BENCHMARK(profile_generate)->Unit(benchmark::kMicrosecond);

}  // namespace game
