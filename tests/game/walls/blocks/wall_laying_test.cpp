// How the blocks of a wall are laid and linked.
#include "engine/physics/physics_world.h"
#include "engine/render/renderer.h"
#include "game/wall_meta/wall_types.h"
#include "game/walls/blocks/wall_block_hit.h"
#include "game/walls/blocks/wall_block_preset.h"
#include "game/walls/mesh/wall_atlas.h"
#include "tests/game/authored.h"
#include "tests/game/walls/blocks/block_wall_test.h"

namespace game {
namespace {

using WallLaying = BlockWallTest;

// A distance of 0 means that the point lies within the block's rectangle, so more than 1 at a
// place means that blocks overlap.
int CountBlocksAt(const BlockWall& wall, const vec2& point) {
    return static_cast<int>(
        std::ranges::count_if(wall.Blocks(), [&](const WallBlock& block) { return RectDistance(point, block) == 0; }));
}

TEST_F(WallLaying, RaysMeetOneBlockEverywhereButInTheGapAndTheWindows) {
    for (int level = 1; level <= WallBuildState::MaxState(); ++level) {
        SCOPED_TRACE(level);
        BlockWall& wall = Build(Uniform(level));
        // The level is the seed, so a failing point comes up again in the next run.
        RandomStream chance(level);
        for (int i = 0; i < 1500; ++i) {
            const vec2 point(chance.Range(-10.f, 10.f), chance.Range(0.f, 3.39f));
            // Each value is below 0 inside the opening. At x = -4 fromGap is 2.92, so it isn't the
            // gap, and fromWindow is 0.16 - 0.425 = -0.265, so it is in a window's width; at y = 2
            // aboveWindow is -0.325, and the point is open.
            const float fromGap = std::abs(point.x) - 1.08f, fromWindow = std::abs(std::abs(point.x) - 3.84f) - 0.425f;
            const float aboveWindow = std::abs(point.y - 1.9f) - 0.425f;
            // Ends may be ragged, and a window's height is rounded to whole courses.
            if (std::abs(fromGap) < 0.26f || (fromWindow < 0.01f && std::abs(aboveWindow) < 0.22f)) continue;
            const bool isOpen = fromGap < 0 || (fromWindow < 0 && aboveWindow < 0);

            // All hits are taken, not the first, so that two colliders one behind the other or
            // overlapping show up as 2.
            const auto hits = PhysicsWorld::Current().RayCastAll({{point, -2}, WorldForward});
            ASSERT_EQ(hits.size(), isOpen ? 0 : 1) << point.x << ", " << point.y;
            const int32_t met = isOpen ? NoBlock : hits[0].object->GetComponent<WallBlockHit>()->Index();
            // BlockAt has to agree with the colliders, and the depth of 7 shows that only the
            // place on the wall's face counts.
            ASSERT_EQ(wall.BlockAt({point, 7}), met);
        }
        // The next level's wall is built in the same place, and the rays would meet both if this
        // one stayed until later.
        wall.GetObject().DestroyNow();
    }
}

TEST_F(WallLaying, EachSlotGetsTheMaterialsOfItsLevel) {
    using enum WallMaterial;
    // An upper slot without a lower one, as in the last case, gets no blocks at all. With 2 under
    // 4, courses 0 and 6 follow level 2, and 8 and 14 follow level 4.
    const struct {
        int lower, upper;
        std::vector<std::optional<WallMaterial>> courses;  // of the courses 0, 6, 8 and 14
    } cases[] = {{2, 2, {Brick, Wood, Wood, Wood}},
                 {2, 4, {Brick, Wood, Metal, Brick}},
                 {5, 0, {Metal, Metal, {}, {}}},
                 {0, 3, {{}, {}, {}, {}}}};
    // One wall is built again for each case, so blocks or colliders left over from the case before
    // would show up in the counts.
    BlockWall& wall = Build(Uniform(0));
    for (const auto& [lower, upper, expected] : cases) {
        WallBuildState state = Uniform(0);
        state.Set(4, 0, lower);
        state.Set(4, 1, upper);
        wall.Build(wall.Layout(), state, true, WallAssets::BlockMaterial());
        std::vector<std::optional<WallMaterial>> found;
        // The half puts the point in the middle of a course, away from the joints.
        for (const float course : {0.5f, 6.5f, 8.5f, 14.5f}) {
            const int32_t block = wall.BlockAt({2.03f, course * wall.Layout().CourseHeight(), 0});
            found.push_back(block == NoBlock ? std::nullopt : std::optional(wall.MaterialOf(block)));
        }
        EXPECT_EQ(found, expected) << lower << " under " << upper;
        EXPECT_EQ(wall.GetObject().GetComponentsInChildren<WallBlockHit>().size(), wall.Blocks().size());
    }
    // The last case laid nothing, so there are no bounds to give.
    EXPECT_FALSE(wall.TryGetIntactWorldBounds());
    EXPECT_TRUE(wall.IsBroken(0));
}

TEST_F(WallLaying, AMatchWallIsOneMeshAndAShownWallHasNoColliders) {
    BlockWall& wall = Build(Uniform(4));
    const auto renderers = wall.GetObject().GetComponentsInChildren<Renderer>();
    ASSERT_EQ(renderers.size(), 1);
    // This is a copy, since the wall is built again before the comparison.
    const MeshData first = renderers[0]->GetMesh()->GetData();
    EXPECT_EQ(first.submeshes.size(), 1);
    wall.Build(wall.Layout(), wall.State(), true, WallAssets::BlockMaterial());
    EXPECT_EQ(wall.MergedMesh()->GetData().positions, first.positions) << "it looks the same each time";

    wall.MergeColumns = false;
    wall.BuildPresentation(wall.Layout(), WallBuildState::CreateStarter(wall.Layout()), WallAssets::BlockMaterial());
    EXPECT_EQ(wall.GetObject().GetComponentsInChildren<Renderer>().size(), 3);
    // The same object had colliders as a match wall, and building it for show has to remove them
    // too.
    EXPECT_FALSE(PhysicsWorld::Current().RayCast({{2, 1, -2}, WorldForward}));
}

// Whatever an author sets, blocks don't overlap, contacts go both ways, and the wall stands.
TEST_F(WallLaying, EveryPatternGivesAWallThatStands) {
    const char* const presets[] = {
        R"({ "material": "Wood", "cellSize": 0.3, "endOffsetVariation": 0.2, "lengthVariation": 0.5 })",
        R"({ "material": "Wood", "blockLength": 0.25, "courseSpan": 8, "rowPattern": "Aligned", "horizontalGap": 0.03 })",
        R"({ "material": "Brick", "blockLength": 0.5, "heightScale": 0.8, "verticalOffset": 1, "depthVariation": 0.1 })",
        R"({ "material": "Metal", "fillColumnWidth": true, "horizontalSubdivisions": 3 })",
        R"({ "material": "Metal", "rowPattern": "Staggered", "heightScale": 0.9 })"};
    // All five presets are tried with each of the three cell heights, 15 walls in all.
    for (const int cellHeightCourses : {0, 1, 2})
        for (const char* text : presets) {
            SCOPED_TRACE(text + std::to_string(cellHeightCourses));
            WallAtlas::Config().cellHeightCourses = cellHeightCourses;
            const auto block = Authored<WallBlockPreset>(text);
            WallTypePreset level;
            // The level holds a bare pointer, so the preset has to live as long as the wall uses
            // it; the wall is destroyed at the end of the same pass.
            level.lowerBlock = block.get();
            auto& wall = SceneObject::Create("Preview").AddComponent<BlockWall>();
            wall.Build(WallLayout::Default(), WallBuildState::CreateStarter(WallLayout::Default()), true, nullptr,
                       {.renderOnly = true, .previewPreset = &level});

            const auto blocks = wall.Blocks();
            for (int32_t i = 0; i < std::ssize(blocks); ++i) {
                ASSERT_EQ(CountBlocksAt(wall, blocks[i].Center), 1);
                // Whatever supports a block has to list that block exactly once, so a missing link
                // and a doubled one both fail.
                for (const int32_t support : wall.Supports(i))
                    ASSERT_EQ(std::ranges::count(wall.Supports(support), i), 1);
                if (blocks[i].JoinRight != NoBlock) ASSERT_EQ(blocks[blocks[i].JoinRight].JoinLeft, i);
                if (blocks[i].JoinAbove != NoBlock) ASSERT_EQ(blocks[blocks[i].JoinAbove].JoinBelow, i);
            }
            // The shot does no damage, so the blocks may not go by it; a wall that couldn't hold
            // itself up would lose some here.
            WallTuning::Current().RifleDamage = 0;
            Shoot(wall, 0);
            EXPECT_EQ(wall.IntactCount(), std::ssize(blocks));
            wall.GetObject().DestroyNow();
        }
}

}  // namespace
}  // namespace game
