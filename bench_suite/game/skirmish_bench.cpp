// The sample `skirmish` with a crowd of enemies, and a path across its yard.
#include <benchmark/benchmark.h>

#include "engine/application.h"
#include "engine/content/content_folder.h"
#include "engine/navigation/nav_mesh.h"
#include "engine/navigation/nav_mesh_agent.h"
#include "engine/scene/scenes.h"
#include "game/combat/attack.h"
#include "game/core/attributes/tags.h"
#include "game/samples/framework/fighting/combat_target_finder.h"
#include "game/samples/framework/spawning/units_factory.h"
#include "game/samples/show_sample.h"
#include "game/services/factories/factories_manager.h"
#include "tests/temporary_folder.h"

namespace game {
namespace {

struct Skirmish {
    Skirmish() {
        // This runs in the constructor's body because it needs the finished application. Frames
        // then pass until the Captain exists, and ten more after that.
        ShowSample("samples/skirmish");
        while (!application.scenes->FindObject("Captain")) application.Frame();
        Settle();
    }
    void Settle() {
        for (int frame = 0; frame < 10; ++frame) application.Frame();
    }

    // Declared before the application, which takes this path while it is constructed and is
    // destroyed first.
    TemporaryFolder folder;
    Application application{{.data = folder.path, .content = GetContentFolder()}};
};

// The player can't be hurt and doesn't fight back. He walks to and fro, so that the enemies never stop chasing him.
void SkirmishHundred(benchmark::State& state) {
    constexpr int Enemies = 100, FramesPerWalk = 300;
    Skirmish skirmish;
    Application& application = skirmish.application;
    Unit& player = *application.scenes->FindObject("Skirmish/Player")->GetComponent<Unit>();
    player.ToggleImmortal(true);
    player.GetComponent<CombatTargetFinder>()->SetEnabled(false);

    auto& factory = application.container->Get<FactoriesManager>().GetFactory<UnitsFactory>();
    // The count less the player is the number of enemies already there, so the loop only fills up
    // to 100. They stand in rows of 15, and every third is a Musketeer: i = 17 gives a Brawler at
    // x = -5, z = 3.
    for (int i = static_cast<int>(application.scenes->FindComponents<Unit>().size()) - 1; i < Enemies; ++i)
        factory.SpawnUnit(UID::Hash(i % 3 ? "Brawler" : "Musketeer"), vec3(i % 15 - 7, 0, i / 15 + 2), NoRotation)
            .Forget();
    // Nobody waits for the spawning tasks, so some frames pass before the units are counted.
    skirmish.Settle();
    const std::vector<Unit*> units = application.scenes->FindComponents<Unit>();
    // The one extra unit is the player. A smaller crowd would give a time that can't be compared.
    if (units.size() != Enemies + 1) return state.SkipWithError("some enemies are missing");
    // Each enemy gets the player as its target directly, so the chase doesn't depend on enemies
    // finding him.
    for (Unit* unit : units)
        if (unit != &player)
            unit->SetValue<VariablesTag, CombatTargetAttribute>(player.GetValue<ParametersTag, AttackerAttribute>());

    int frame = 0;
    for (auto _ : state) {
        // Frame 0 sends him to x = -5, frame 300 to x = 5, frame 600 back again.
        if (frame % FramesPerWalk == 0)
            player.GetComponent<NavMeshAgent>()->SetDestination({frame / FramesPerWalk % 2 ? 5 : -5, 0, -8});
        ++frame;
        application.Frame();
    }
}
// The fixed 1800 iterations make six whole walks of 300 frames.
BENCHMARK(SkirmishHundred)->Name("skirmish_100")->Iterations(1800)->Unit(benchmark::kMillisecond);

void NavigationPath(benchmark::State& state) {
    const Skirmish skirmish;
    // Looked up once the sample is shown and outside the loop, so that only the path search is
    // timed.
    const NavMesh& mesh = *NavMesh::Current();
    for (auto _ : state)
        if (!mesh.CalculatePath({-8, 0, -12.5f}, {8, 0, 8}).isComplete) state.SkipWithError("there is no path");
}
BENCHMARK(NavigationPath)->Name("nav_path")->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace game
