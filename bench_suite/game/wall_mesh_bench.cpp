/*
 * Times the merged mesh of a block wall in two ways: its update after damage and its making from
 * nothing. Both start from FullWall, which fills every slot with one level and builds the wall
 * with merged columns. wall_remesh then alternates untimed shots with a timed FlushDirty, while
 * wall_first_mesh drives the mesher directly.
 */
#include <benchmark/benchmark.h>

#include "engine/application.h"
#include "engine/base/random.h"
#include "engine/content/content.h"
#include "engine/content/content_folder.h"
#include "engine/scene/scene_object.h"
#include "game/wall_meta/wall_config.h"
#include "game/walls/mesh/wall_assets.h"
#include "game/walls/mesh/wall_atlas.h"
#include "game/walls/mesh/wall_mesher.h"

namespace game {
namespace {

struct FullWall {
    explicit FullWall(int level) {
        WallConfig::Provide(&Content::Load<WallConfig>("configs/wall"));
        WallAtlas::SetConfig(&Content::Load<WallAtlasConfig>("configs/wall_atlas"));
        state.Slots.assign(WallLayout::Default().SlotCount(), level);
        wall.MergeColumns = true;
        Build();
    }
    void Build() { wall.Build(WallLayout::Default(), state, false, WallAssets::BlockMaterial()); }

    // Declared ahead of the wall, whose initialiser creates a scene object and so needs the
    // application to exist.
    Application application{{.data = {}, .content = GetContentFolder()}};
    BlockWall& wall = SceneObject::Create("Wall").AddComponent<BlockWall>();
    WallBuildState state;
};

// The mesh after a rifle hit that has broken a block, anywhere in a full wall of this level. It may take 1 ms.
void wall_remesh(benchmark::State& state) {
    FullWall full(static_cast<int>(state.range(0)));
    BlockWall& wall = full.wall;
    const int count = wall.IntactCount();
    // The fixed seed draws the same sequence of blocks in each run.
    RandomStream random(1);
    for (auto _ : state) {
        state.PauseTiming();
        // Keeps the wall nearly full, so that late iterations measure much the same as early ones.
        // With 200 blocks, it is rebuilt once fewer than 180 stand.
        if (wall.IntactCount() < count * 9 / 10) full.Build();
        // The search relies on IsBroken being true for NoBlock. Otherwise it would end before
        // drawing a block.
        int block = NoBlock;
        while (wall.IsBroken(block)) block = random.Range(0, count);
        // One hit may not be enough, so the shots repeat until the block breaks, all while the
        // timer is paused.
        while (!wall.IsBroken(block))
            wall.ApplyImpact(block, wall.BlockWorldCenter(block), WorldForward, WallWeapon::Rifle);
        state.ResumeTiming();
        wall.FlushDirty();
    }
    state.counters["blocks"] = count;
    // Counted after the last shot, whereas "blocks" is the number in the undamaged wall.
    state.counters["vertices"] = static_cast<double>(wall.MergedMesh()->GetData().positions.size());
}
BENCHMARK(wall_remesh)->Arg(1)->Arg(3)->Arg(5)->Unit(benchmark::kMicrosecond);

// The mesh's share of building a wall.
void wall_first_mesh(benchmark::State& state) {
    FullWall full(static_cast<int>(state.range(0)));
    for (int column = 0; column < full.wall.Layout().ColumnCount(); ++column) full.wall.MarkDirty(column);
    for (auto _ : state) {
        // A new mesher and an empty mesh in each iteration keep one result from adding to the
        // next.
        WallMesher mesher(full.wall);
        Mesh mesh;
        mesher.PrepareRenderBounds();
        mesher.RebuildMerged(mesh);
    }
}
BENCHMARK(wall_first_mesh)->Arg(1)->Arg(3)->Arg(5)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace game
