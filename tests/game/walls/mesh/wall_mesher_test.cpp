/*
 * Tests the mesh of a block wall by building a few columns, shooting at them and examining the
 * vertices that come out. Hits change the blocks and mark columns dirty, and the mesh follows when
 * FlushDirty or a frame rebuilds it, so a test has to do one of these before it reads Drawn(). The
 * long random runs compare the updated mesh with one made from nothing and look through it for
 * gaps. The later tests cover single features such as folding metal, scars and tints, and then the
 * choice of atlas regions.
 */
#include "game/walls/mesh/wall_mesher.h"

#include <cstring>
#include <set>

#include "engine/base/random.h"
#include "engine/content/content.h"
#include "engine/render/renderer.h"
#include "engine/render/texture.h"
#include "engine/scene/scene_object.h"
#include "game/wall_meta/wall_config.h"
#include "game/wall_meta/wall_tuning.h"
#include "game/walls/blocks/wall_block_preset.h"
#include "game/walls/mesh/wall_assets.h"
#include "game/walls/mesh/wall_atlas.h"
#include "tests/game/allocations.h"
#include "tests/game/game_test.h"
#include "tests/game/walls/mesh/mesh_checks.h"

namespace game {
namespace {

constexpr int Wood = 1, Brick = 3, Metal = 5;  // levels
// No wall is built at this level. It tells Build to draw a level from 1 to 5 for each slot.
constexpr int MixedLevels = 0;
constexpr int WarmUpHits = 200;  // The container allocates when services are first looked up.

// Comparing bytes is stricter than comparing numbers, since 0 and -0 differ. Empty vectors are
// handled apart because their data may be null, which memcmp does not accept.
template <class T>
bool SameBytes(const std::vector<T>& a, const std::vector<T>& b) {
    return a.size() == b.size() && (a.empty() || std::memcmp(a.data(), b.data(), a.size() * sizeof(T)) == 0);
}

struct WallMeshTest : GameTest {
    WallMeshTest() {
        Start();
        // Both configs are set before the wall exists, so that whatever it builds finds them.
        WallConfig::Provide(&Content::Load<WallConfig>("configs/wall"));
        WallAtlas::SetConfig(&Content::Load<WallAtlasConfig>("configs/wall_atlas"));
        wall = &SceneObject::Create("Wall").AddComponent<BlockWall>();
        // MergedMesh, and with it Drawn, depends on the columns being merged.
        wall->MergeColumns = true;
    }

    // Builds the three columns on the right of the gap, of which the second has a window.
    void Build(int level) {
        const WallLayout& layout = WallLayout::Default();
        WallBuildState state(layout.SlotCount());
        for (const int column : {4, 5, 6})
            for (const int row : {0, 1}) state.Set(column, row, level == MixedLevels ? random.Range(1, 6) : level);
        wall->Build(layout, state, false, WallAssets::BlockMaterial());
    }

    const MeshData& Drawn() const { return wall->MergedMesh()->GetData(); }

    // Draws until it meets an intact block, so it would never return on a wall without one.
    // Callers have to make sure that some are left.
    const WallBlock& AnyIntactBlock() {
        for (;;)
            if (const WallBlock& block = wall->Blocks()[random.Range(0, int(wall->Blocks().size()))]; !block.Broken)
                return block;
    }

    // The face is the sign of z on the side that is struck, and the shot flies the opposite way:
    // face -1 gives the direction (0, 0, 1).
    void Hit(const vec3& point, WallWeapon weapon, float face = -1) {
        wall->ApplyImpact(wall->BlockAt(point), point, {0, 0, -face}, weapon);
    }

    void HitAnywhere() {
        const WallBlock& block = AnyIntactBlock();
        // A radius of 0.49 of the block's size keeps the point just inside its outline, so the
        // lookup in Hit finds this block.
        const vec3 point = block.Center + block.Size * vec3(random.InsideUnitCircle() * 0.49f, 0);
        // One draw decides the weapon: 4% rockets, 46% shotgun and 50% rifle. Rockets are rare
        // because they clear so much of the wall at once.
        const float dice = random.Value();
        Hit(point,
            dice < 0.04f  ? WallWeapon::Rocket
            : dice < 0.5f ? WallWeapon::Shotgun
                          : WallWeapon::Rifle,
            random.Value() < 0.5f ? -1 : 1);
    }

    // Catches an update that leaves out a column or keeps stale data, because the order of the
    // vertices must match as well as their values.
    testing::AssertionResult EqualsOneMadeAnew() {
        // A new mesher has nothing left from earlier hits, so its result depends on the present
        // state of the wall alone.
        WallMesher mesher(*wall);
        Mesh mesh;
        // All columns are marked so that the rebuild takes in the whole wall and not just what
        // changed last.
        for (int column = 0; column < wall->Layout().ColumnCount(); ++column) wall->MarkDirty(column);
        mesher.PrepareRenderBounds();
        mesher.RebuildMerged(mesh);
        const MeshData &anew = mesh.GetData(), &drawn = Drawn();
        const bool isSame = SameBytes(anew.positions, drawn.positions) && SameBytes(anew.normals, drawn.normals) &&
                            SameBytes(anew.uv, drawn.uv) && SameBytes(anew.uv2, drawn.uv2) &&
                            SameBytes(anew.colors, drawn.colors) && SameBytes(anew.submeshes[0], drawn.submeshes[0]);
        // The marks made above are still set on the wall, and this works them off. It comes after
        // the comparison because it may rewrite the mesh that `drawn` refers to.
        wall->FlushDirty();
        return testing::AssertionResult(isSame) << "the mesh differs from one that is made anew";
    }

    // A folding skin is two sheets with an open edge, between which a ray could slip.
    bool IsNearFoldingSkin(const WallBlock& block) const {
        return std::ranges::any_of(wall->Blocks(), [&](const WallBlock& other) {
            return other.MetalTearing && !other.MetalSkinDropped && !other.Broken &&
                   RectDistance(block.Center, other) < 1;
        });
    }

    // Rays go through the cores of blocks, and through the places near their outlines where gaps would be.
    testing::AssertionResult IsSealed() {
        // Two lists are kept because they are judged differently: a ray through a core has to meet
        // something, while one near an outline may rightly pass through.
        std::vector<vec3> cores, outlines;
        for (const WallBlock& block : wall->Blocks()) {
            if (block.Broken || IsNearFoldingSkin(block)) continue;
            cores.push_back(block.Center);
            for (int i = 0; i < 12; ++i) {
                // Picks a place up to 0.06 inside one of the two ends of the block along an axis.
                const auto nearEnd = [&](int axis) {
                    return (block.Size[axis] / 2 - random.Range(0.f, 0.06f)) * (random.Value() < 0.5f ? -1 : 1);
                };
                vec3 offset(nearEnd(0), nearEnd(1), nearEnd(2));
                // Of every three points, the first slides freely along x, the second along y, and
                // the third stays near a corner. This spreads them over the edges as well as the
                // corners.
                if (const int freeAxis = i % 3; freeAxis < 2) offset[freeAxis] *= random.Value();
                outlines.push_back(block.Center + offset);
            }
        }
        // The z part is 1 or -1 and never 0, because ShowsOnlyFronts divides by it. The other two
        // tilt the rays by up to 1.5 units for each unit of depth.
        const vec3 direction(random.Range(-1.5f, 1.5f), random.Range(-1.5f, 1.5f), random.Value() < 0.5f ? -1 : 1);
        if (auto result = ShowsOnlyFronts(Drawn(), direction, cores, true); !result) return result;
        return ShowsOnlyFronts(Drawn(), direction, outlines, false);
    }

    void ShootToPieces(int level, int hits) {
        Build(level);
        // Checked before the first hit, so that a gap in the whole wall is not blamed on the
        // damage.
        ASSERT_TRUE(IsSealed());
        for (int hit = 1; hit <= hits; ++hit) {
            SCOPED_TRACE("hit " + std::to_string(hit));
            // Starting again below a quarter keeps enough blocks to hit, which AnyIntactBlock
            // needs in order to return.
            if (wall->IntactCount() < std::ssize(wall->Blocks()) / 4) Build(level);
            HitAnywhere();
            // Only the rebuild is counted, since the hit before it and the frame after it may
            // allocate.
            const int allocations = CountAllocations([&] { wall->FlushDirty(); });
            if (hit > WarmUpHits) ASSERT_EQ(allocations, 0);
            application->Frame(0.1);
            // The comparison runs on every third hit and the costlier checks below on every
            // twentieth. In 1000 hits that makes 333 comparisons and 50 looks through the mesh.
            if (hit % 3 == 0) ASSERT_TRUE(EqualsOneMadeAnew());
            if (hit % 20 != 0) continue;
            ASSERT_TRUE(IsSound(Drawn()));
            Pass(0.7, 0.1);  // Most folding skins drop in this time.
            ASSERT_TRUE(IsSealed());
        }
    }

    size_t CountVertices(ColorBytes color) const { return std::ranges::count(Drawn().colors, color); }

    // The scene object owns the component, so this pointer is only borrowed.
    BlockWall* wall;
    // The fixed seed repeats the same levels, hits and rays in each run of a test, so a failure
    // can be reproduced by its hit number.
    RandomStream random{22};
};

struct RandomHits : WallMeshTest, testing::WithParamInterface<int> {};

TEST_P(RandomHits, LeaveTheMeshSealedAndEqualToOneMadeAnew) { ShootToPieces(GetParam(), 1000); }
// Range leaves out its end, hence the + 1. The runs cover 0, the mixed wall, and the single levels
// from 1 to 5.
INSTANTIATE_TEST_SUITE_P(WallMeshLevels, RandomHits, testing::Range(MixedLevels, Metal + 1));

// The game's own presets use few of the ways in which blocks can be laid.
TEST_F(WallMeshTest, SealsTallUnevenPieces) {
    // The config and the presets are changed in place before the first Build, which has to see the
    // new values.
    WallAtlas::Config().brickCornerChipSize = 0.12f;
    for (const char* name : {"wood", "brick", "metal"}) {
        auto& preset = Content::Load<WallBlockPreset>("walls/presets/" + std::string(name) + "_block");
        preset.courseSpan = 4;
        preset.cellSize = 0.3f;
        preset.depthVariation = 0.03f;
        preset.endOffsetVariation = 0.05f;
        preset.bevel = 0.04f;
    }
    ShootToPieces(MixedLevels, 600);
}

TEST_F(WallMeshTest, SealsPlatesOfTwoBlocks) {
    WallAtlas::Config().cellHeightCourses = 0;
    WallAtlas::Config().metalHoleLength = 0;
    auto& preset = Content::Load<WallBlockPreset>("walls/presets/metal_block");
    preset.courseSpan = 0;
    preset.cellSize = -1;
    ShootToPieces(Metal, 400);
    // Confirms that these settings really pair blocks into plates. Without that, the run above
    // could pass without testing any.
    EXPECT_NE(wall->Blocks()[0].MetalPlateMate, NoBlock);
}

TEST_F(WallMeshTest, SeparateColumnsHoldTheTrianglesOfTheMergedMesh) {
    Build(Brick);
    // This has to be a copy, because the second Build replaces what Drawn refers to.
    const std::vector<vec3> merged = Drawn().positions;
    wall->MergeColumns = false;
    Build(Brick);

    std::vector<vec3> separate;
    // The positions are joined in the order of the renderers, so the test also expects that order
    // to be the one in which the columns were merged.
    for (const MeshRenderer* renderer : wall->GetObject().GetComponentsInChildren<MeshRenderer>())
        std::ranges::copy(renderer->GetMesh()->GetData().positions, std::back_inserter(separate));
    EXPECT_TRUE(SameBytes(merged, separate));
}

TEST_F(WallMeshTest, StandsInTheGroundAndLeavesNothingWhenAllIsBroken) {
    Build(Wood);
    // The lowest vertex lies 0.03 below the ground at y 0, so no slit shows under the wall.
    EXPECT_NEAR(wall->MergedMesh()->GetBounds().min.y, -0.03f, 1e-5f);
    while (wall->IntactCount() > 0) Hit(AnyIntactBlock().Center, WallWeapon::Rocket);
    // No frame runs in this test, so the mesh would still show the last blocks without this call.
    wall->FlushDirty();
    EXPECT_TRUE(Drawn().positions.empty());
    EXPECT_TRUE(Drawn().submeshes[0].empty());
}

TEST_F(WallMeshTest, MetalFoldsOpenBesideAHoleAndThenLosesItsSkin) {
    // Blocks above the hole stay in place, so the bounds measured below belong to the folding skin
    // and not to a fall.
    WallTuning::Current().CollapseEnabled = false;
    Build(Metal);
    // The centre is copied, since the loop goes on until no block is found at that point.
    const vec3 point = wall->Blocks()[wall->BlockAt({2.1f, 1, 0})].Center;
    while (wall->BlockAt(point) != NoBlock) Hit(point, WallWeapon::Shotgun);
    const auto untextured = [&] {
        // Counts the vertices whose UV lies in one corner of the atlas. Comparing the count before
        // and after shows the skin going while the interior remains.
        return std::ranges::count_if(Drawn().uv, [](vec2 uv) { return uv.x > 0.8f && uv.y < 0.2f; });
    };

    Pass(0.3);
    const auto whileFolding = untextured();
    // Hit strikes the face at negative z by default, so the skin has to reach out on that side
    // while the other side stays within 0.2.
    EXPECT_LT(wall->MergedMesh()->GetBounds().min.z, -0.25f) << "The skin stands off the face that was hit.";
    EXPECT_LT(wall->MergedMesh()->GetBounds().max.z, 0.2f);

    // At 0.6 seconds the skin has dropped, and the bounds shrink back to the wall itself.
    Pass(0.3);
    EXPECT_GT(wall->MergedMesh()->GetBounds().min.z, -0.2f);
    EXPECT_GT(untextured(), 0) << "The dark interior stays.";
    EXPECT_LT(untextured(), whileFolding);
}

// The skin is all that a push moves. Three bullets into the plate beside it push it as far as it goes.
TEST_F(WallMeshTest, AFoldingSkinSwingsOutFromWhereItsBlockWasPushed) {
    constexpr float Fold = 0.2f;
    WallTuning& tuning = WallTuning::Current();
    tuning.CollapseEnabled = false;
    const struct {
        // Push is a fraction of the block's thickness, here 0.3, and stops at the maximum. Three
        // hits of 0.05 make 0.15, held at 0.1, which is 0.03 of depth. Three of 0.3 are held at
        // 0.6, which is 0.18.
        float pushPerHit, maxPushDepth, standsOff;
    } cases[] = {{0, 0.1f, Fold}, {0.05f, 0.1f, Fold - 0.03f}, {0.3f, 0.6f, Fold - 0.18f}};
    for (const auto& [pushPerHit, maxPushDepth, standsOff] : cases) {
        // Both faces are tried because push and fold have to change sign with the side that was
        // hit.
        for (const float face : {-1.f, 1.f}) {
            tuning.PushPerHit = pushPerHit;
            tuning.MaxPushDepth = maxPushDepth;
            Build(Metal);
            const WallBlock& struck = wall->Blocks()[wall->BlockAt({2.1f, 1, 0})];
            while (!struck.Broken) Hit(struck.Center, WallWeapon::Rifle, face);
            Pass(0.3);

            // The skin tears on the neighbour that is not joined to the struck block. If nothing
            // is joined on its left, that is the left one, otherwise the right one.
            const WallBlock& torn = wall->Blocks()[struck.JoinLeft == NoBlock ? struck.Left : struck.Right];
            ASSERT_TRUE(torn.MetalTearing && !torn.MetalSkinDropped);
            // Multiplying by the face makes outward positive on both sides. Half the block's
            // thickness is then taken off, which leaves the distance from its surface.
            float furthest = 0;
            for (const vec3& position : Drawn().positions)
                if (RectDistance(position, torn) < 0.01f)
                    furthest = std::max(furthest, (position.z - torn.Center.z) * face);
            // The skin ends a bevel's width before the block does.
            EXPECT_NEAR(furthest - torn.Size.z / 2, standsOff, 0.015f) << pushPerHit << " on face " << face;
        }
    }
}

TEST_F(WallMeshTest, EachKindOfWearDarkensAFace) {
    Build(Wood);
    WallTuning::Current().RecessDarken = 0.5f;
    // A row starts from full white at 255 and changes one cause at a time, except the last, which
    // combines them. A recess of 0.5 with RecessDarken at 0.5 takes away a quarter: 255 * 0.75 is
    // 191.
    const struct {
        float damage, recess, scorch;
        int popHits, red;
    } cases[] = {{0, 0, 0, 0, 255}, {0.5f, 0, 0, 0, 160}, {0, 0.5f, 0, 0, 191},
                 {0, 0, 1, 0, 191}, {0, 0, 0, 3, 130},    {0.5f, 1, 1, 1, 45}};
    for (const auto& [damage, recess, scorch, popHits, red] : cases) {
        // The block is a copy, so the cases do not add up and the wall stays whole.
        WallBlock block = wall->Blocks()[0];
        block.Hp = block.MaxHp * (1 - damage);
        // Turns the fraction into an offset: 1 is as deep as a block can be pushed.
        block.Offset.z = recess * block.Size.z * BlockWall::MaxPushDepth();
        block.Scorch = scorch;
        block.PopHits = popHits;
        EXPECT_EQ(BlockPainter::FaceTint(*wall, block).r, red);
    }
}

TEST_F(WallMeshTest, OnlyWoodShowsAScarAsACrater) {
    // Vertices of exactly this colour are taken as the sign of a crater, so a change of the
    // crater's tint has to be made here too.
    constexpr ColorBytes CraterWall{100, 57, 35};
    for (const int level : {Wood, Brick}) {
        Build(level);
        wall->StampScopeScar({2, 1, 0}, -1, wall->Blocks()[0].Material);
        wall->FlushDirty();
        // The comparison works both ways: wood must have such vertices and brick must have none.
        EXPECT_EQ(CountVertices(CraterWall) > 0, level == Wood);
        EXPECT_TRUE(IsSound(Drawn()));
        // IsSealed draws a new direction and new points on each call, so four looks cover more
        // than one.
        for (int look = 0; look < 4; ++look) EXPECT_TRUE(IsSealed());
    }
}

TEST_F(WallMeshTest, DamageReachesTheShaderAndWhitensAllButMetal) {
    const auto brightnessAfterAHit = [&](int level, float whitening) {
        // Set before Build, so that the vertices are coloured with it from the start.
        WallAtlas::Config().damageVertexWhitening = whitening;
        Build(level);
        // An undamaged wall carries 0 in the first wound coordinate of every vertex, so what shows
        // up after the hit comes from the hit.
        EXPECT_EQ(std::ranges::max(Drawn().uv2, {}, &vec2::x).x, 0);
        Hit({2.1f, 1, 0}, WallWeapon::Shotgun);
        wall->FlushDirty();
        EXPECT_GT(std::ranges::max(Drawn().uv2, {}, &vec2::x).x, 0.1f);
        // Both walls of a pair take the same shot and differ in the whitening alone, so comparing
        // sums is enough. For metal they must be equal.
        int64_t sum = 0;
        for (const ColorBytes color : Drawn().colors) sum += color.g;
        return sum;
    };
    EXPECT_GT(brightnessAfterAHit(Wood, 1), brightnessAfterAHit(Wood, 0));
    EXPECT_GT(brightnessAfterAHit(Brick, 1), brightnessAfterAHit(Brick, 0));
    EXPECT_EQ(brightnessAfterAHit(Metal, 1), brightnessAfterAHit(Metal, 0));
}

// ---- the atlas

TEST_F(WallMeshTest, TheSeedChoosesAmongTheRegionsThatFitBest) {
    WallAtlasConfig& config = WallAtlas::Config();
    config.variantTolerance = 0.1f;
    // Without padding the picked rectangle starts exactly at the region's left edge, so that edge
    // identifies the region.
    config.paddingPixels = 0;
    // The atlas is twice as wide as high, so these have the aspects 1, 2, 2.15 and 4.
    config.brick = {{0, 0, 0.1f, 0.2f}, {0.1f, 0, 0.2f, 0.2f}, {0.3f, 0, 0.215f, 0.2f}, {0.6f, 0, 0.4f, 0.2f}};
    const auto leftEdges = [](float aspect, const WallBlockPreset* preset = nullptr) {
        // Twenty seeds give each fitting region a chance to turn up, and the set keeps every left
        // edge once.
        std::set<float> edges;
        for (int seed = 0; seed < 20; ++seed)
            edges.insert(WallAtlas::PickFace(WallMaterial::Brick, false, aspect, 1, seed, preset).x);
        return edges;
    };
    // For the aspect 2, the region of 2.15 is 7.5% off and still within the tolerance of 0.1, so
    // the seed may choose either. Those of 1 and 4 are too far away.
    EXPECT_EQ(leftEdges(2), (std::set{0.1f, 0.3f}));
    // No region comes near 9, so the closest one, of aspect 4, is taken whatever the seed.
    EXPECT_EQ(leftEdges(9), std::set{0.6f});

    WallBlockPreset preset;
    preset.endRegions = {{0.7f, 0, 0.1f, 0.1f}};
    // A preset that has regions for ends but none for faces falls back on the config, where the
    // first region fits the aspect 1 exactly.
    EXPECT_EQ(leftEdges(1, &preset), std::set{0.f});
    preset.faceRegions = {{0.8f, 0, 0.1f, 0.1f}};
    // The preset's own face regions replace the config's list. This one has the aspect 2 and is
    // still chosen, although the config holds an exact fit.
    EXPECT_EQ(leftEdges(1, &preset), std::set{0.8f});

    config.brick.clear();
    EXPECT_EQ(leftEdges(2).size(), 4u) << "The plain grid stands in.";
}

TEST_F(WallMeshTest, TheWhiteCellOfTheAtlasIsWhite) {
    const Texture& atlas = *WallAssets::BlockMaterial()->GetTexture("_MainTex");
    // The cell is given in fractions of the atlas, so it is scaled to pixels. The loops then
    // sample every seventh pixel both ways.
    const vec4 cell = WallAtlas::WhiteCell * vec4(WallAtlas::TextureSize(), WallAtlas::TextureSize());
    for (int y = int(cell.y); y < cell.w; y += 7)
        for (int x = int(cell.x); x < cell.z; x += 7) ASSERT_EQ(atlas.GetPixel(x, y), ColorBytes(255, 255, 255));
}

TEST_F(WallMeshTest, AnEmptySharedListIsFilledOnceFromTheListsOfWoodAndBrick) {
    WallAtlasConfig config;
    // The first call fills the list. It is held by reference, so the checks read the config's own
    // entries.
    const auto& profiles = config.BreachProfiles();
    ASSERT_EQ(profiles.size(), 7u);
    EXPECT_EQ(std::ranges::count(profiles, true, &WallBreachProfile::useForWood), 3);
    EXPECT_EQ(std::ranges::count(profiles, true, &WallBreachProfile::useForMetal), 0);
    EXPECT_EQ(profiles[5].lowerInset, 0.75f);
    EXPECT_EQ(profiles[6].upperInset, 0.75f);

    // An empty list after the first call is respected and not filled again, so someone can remove
    // all profiles on purpose.
    config.breachProfiles.clear();
    EXPECT_TRUE(config.BreachProfiles().empty());
}

}  // namespace
}  // namespace game
