// Block walls of about 700 blocks, with the game's services behind them.
#include <benchmark/benchmark.h>

#include <ctime>

#include "engine/application.h"
#include "engine/content/content.h"
#include "engine/content/content_folder.h"
#include "engine/physics/physics_world.h"
#include "engine/scene/container.h"
#include "engine/scene/scene_object.h"
#include "game/duel/opponents/scanners/bot_safe_zone_scanner.h"
#include "game/services/installer.h"
#include "game/startup/game_scope.h"
#include "game/ui/loading/loading_manager.h"
#include "game/wall_meta/wall_feature.h"
#include "game/walls/blocks/block_wall.h"
#include "game/walls/mesh/wall_assets.h"
#include "game/walls/wall_shot.h"
#include "tests/game/duel/idle_controller.h"
#include "tests/temporary_folder.h"

namespace game {
namespace {

constexpr int WoodLevel = 1, BrickLevel = 3;

// The machine may be busy, so these measurements count the processor's time.
template <class Work>
double Measure(const Work& work) {
    // std::clock counts processor time of the whole process, so time spent waiting for other
    // programs is left out, but work on the process's other threads is included. Dividing by
    // CLOCKS_PER_SEC gives the seconds that SetIterationTime expects.
    const std::clock_t start = std::clock();
    work();
    return static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC;
}

// The opponent's side.
struct Range {
    // Must stay above the application, which takes its path: members are constructed in this order
    // and destroyed in reverse, so the folder outlives its user.
    TemporaryFolder folder;
    Application application{{.data = folder.path, .content = GetContentFolder()}};
    Ref<BlockWall> wall;

    Range() {
        // Installs in the given order and stops at the loading manager, so neither that service
        // nor those listed after it are registered.
        for (const Installer* installer : Content::Load<GameScope>("game_scope").GetInstallers()) {
            if (installer->GetService() == &TypeOf<LoadingManager>()) break;  // Scenes are loaded from there on.
            installer->Install(*application.container);
        }
        // Comes after the last installation and before the first frame, which already runs with
        // the services.
        application.container->Build();
        application.Frame();
        WallFeatureData::Current().wallEnabled = true;
    }

    void Clear() {
        if (wall) wall->GetObject().DestroyNow();
        // Runs a frame even when there was no wall, so that every build starts from the same
        // state.
        application.Frame();
    }
    void Build(int level) {
        WallBuildState state(WallLayout::Default().SlotCount());
        // Every slot gets the same level: Build(3) makes a wall wholly of level 3.
        std::ranges::fill(state.Slots, level);
        wall = &SceneObject::Create("Wall").AddComponent<BlockWall>();
        wall->GetTransform().SetPosition({0, 0, 198});
        wall->MergeColumns = true;
        wall->Build(WallLayout::Default(), state, true, WallAssets::BlockMaterial());
        // The ray starts 8 units in front of the wall. It's cast for its cost: the first ray makes
        // the physics world take in the new colliders, and that belongs to the build.
        benchmark::DoNotOptimize(application.physics->RayCast({{2, 1, 190}, WorldForward}));
    }
    void Renew(int level) {
        Clear();
        Build(level);
        // Lets the new wall settle, so its first frames aren't charged to what is measured next.
        for (int i = 0; i < 3; ++i) application.Frame();
    }
    void Shoot(int32_t block, WallWeapon weapon) const {
        // OnHit isn't told the weapon, so the shot has to be announced before the hit.
        WallShot::Begin(nullptr, weapon);
        wall->OnHit(block, wall->BlockWorldCenter(block), WorldForward);
    }
};

// The model, its links, its colliders up to the first ray, and the first mesh.
void wall_build(benchmark::State& state) {
    Range range;
    for (auto _ : state) {
        range.Clear();
        // Only Build is measured. Removing the previous wall happens before it, outside the
        // measured part.
        state.SetIterationTime(Measure([&] { range.Build(static_cast<int>(state.range(0))); }));
    }
    state.counters["blocks"] = static_cast<double>(range.wall->Blocks().size());
}
// Runs for levels 1, 3 and 5.
BENCHMARK(wall_build)->DenseRange(1, 5, 2)->UseManualTime()->Iterations(20)->Unit(benchmark::kMillisecond);

// A rifle hit that breaks a block, with the search for support, its effect and its sound, but without the mesh.
void wall_hit(benchmark::State& state) {
    Range range;
    range.Renew(WoodLevel);
    // Kept between passes and moved on by 97 when its block is broken, which scatters the hits:
    // with 700 blocks it goes 0, 97, ... 679, 76.
    int32_t block = 0;
    for (auto _ : state) {
        const auto count = static_cast<int32_t>(range.wall->Blocks().size());
        // Renews the wall once less than nine tenths is intact, so every hit meets a nearly whole
        // one. With 700 blocks that is at 629 or fewer.
        if (range.wall->IntactCount() < count * 9 / 10) range.Renew(WoodLevel);
        while (range.wall->IsBroken(block)) block = (block + 97) % count;
        state.SetIterationTime(Measure([&] { range.Shoot(block, WallWeapon::Rifle); }));
        // Runs unmeasured, so the mesh rebuilt after the hit doesn't count. The longer step also
        // gives effects time to pass.
        range.application.Frame(0.3);
    }
}
BENCHMARK(wall_hit)->UseManualTime()->Iterations(500)->Unit(benchmark::kMicrosecond);

// The longest frame while three rockets, 0.05 s apart, cut the end off a wall and its pieces fall.
void wall_rocket(benchmark::State& state) {
    constexpr vec3 Targets[] = {{7.3f, 0.6f, 0}, {8.5f, 0.6f, 0}, {9.7f, 0.6f, 0}};
    constexpr int FramesApart = 3;
    Range range;
    for (auto _ : state) {
        range.Renew(static_cast<int>(state.range(0)));
        double longest = 0;
        // Rockets leave in frames 0, 3 and 6. Frame 9 would be index 3, past the targets. A target
        // where no block is left gets no rocket.
        for (int frame = 0; frame < 150; ++frame) {
            // Shot and frame are measured together, since the player would feel both as one frame.
            const double seconds = Measure([&] {
                if (frame % FramesApart == 0 && frame / FramesApart < std::ssize(Targets))
                    if (const int32_t block = range.wall->BlockAt(Targets[frame / FramesApart]); block != NoBlock)
                        range.Shoot(block, WallWeapon::Rocket);
                range.application.Frame();
            });
            longest = std::max(longest, seconds);
        }
        // Reports the worst of the 150 frames, not their sum.
        state.SetIterationTime(longest);
    }
}
BENCHMARK(wall_rocket)->DenseRange(1, 5, 2)->UseManualTime()->Iterations(10)->Unit(benchmark::kMillisecond);

// What the opponent does every 0.1 s.
void bot_scan_wall(benchmark::State& state) {
    using namespace Legacy;
    Range range;
    range.Renew(BrickLevel);
    // Every 23rd block is hit, about 31 in a wall of 700, so the scanner meets a wall with holes.
    for (int32_t block = 0; block < std::ssize(range.wall->Blocks()); block += 23)
        range.Shoot(block, WallWeapon::Rifle);
    IdleController controller{*range.application.container};
    const Legacy::GameManager& gameManager = controller;
    auto& scanner = *SceneObject::Instantiate(*Content::Load<SceneObject>("scenes/duel").FindBelow("Scanners"))
                         .GetComponent<BotSafeZoneScanner>();
    scanner.SetMapBounds({-12, 12}, {0, 3}, 195, 8);
    // Both phases are raised in each pass, so the work of their listeners is timed along with the
    // query.
    for (auto _ : state) {
        gameManager.OnPhaseChanged.Raise(GamePhase::PlayerHiding);
        gameManager.OnPhaseChanged.Raise(GamePhase::PlayerShooting);
        benchmark::DoNotOptimize(scanner.GetSafeSegments(0, 1, 0));
    }
}
BENCHMARK(bot_scan_wall)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace game
