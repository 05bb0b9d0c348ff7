#include <benchmark/benchmark.h>

#include "engine/application.h"
#include "engine/content/content.h"
#include "engine/content/content_folder.h"
#include "engine/physics/physics_world.h"
#include "engine/scene/scene_object.h"
#include "game/walls/procedural_cutout_wall.h"

namespace game {
namespace {

struct Barricade {
    Application application{{.data = {}, .content = GetContentFolder()}};
    ProceduralCutoutWall& wall = *SceneObject::Instantiate(Content::Load<SceneObject>("walls/wood"))
                                      .GetComponentInChildren<ProceduralCutoutWall>();
    void Cut(int shots) {
        for (int i = 0; i < shots; ++i) wall.AddCutoutLocal({i * 37 % 150 * 0.1f - 7.5f, i * 53 % 20 * 0.1f}, 0.2f);
        application.Frame();
        application.Frame();
    }
};

// A frame that makes the wall anew after a shot, and the next ray. With as many holes as there are after so many shots.
void wall_cut(benchmark::State& state) {
    Barricade barricade;
    barricade.Cut(static_cast<int>(state.range(0)));
    for (auto _ : state) {
        barricade.wall.GenerateWall();
        barricade.application.Frame();  // destroys the decorators that went before
        benchmark::DoNotOptimize(barricade.application.physics->RayCast({{0, 1, -2}, {0, 0, 1}}));
    }
}
BENCHMARK(wall_cut)->Arg(0)->Arg(20)->Arg(200)->Unit(benchmark::kMicrosecond);

// What an opponent does every 0.1 s.
void wall_scan(benchmark::State& state) {
    Barricade barricade;
    barricade.Cut(20);
    const RayGrid grid{192, 24, {-12, 0, -3}, {24 / 191.f, 0, 0}, {0, 3 / 23.f, 0}, {0, 0, 1}, 10};
    for (auto _ : state) benchmark::DoNotOptimize(barricade.application.physics->CastGrid(grid, LayerBit(6)));
}
BENCHMARK(wall_scan)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace game
