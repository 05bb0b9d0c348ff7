// What shots do to a block wall.
#include <set>

#include "engine/physics/physics_world.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/scene/scenes.h"
#include "game/presentation/effects/vfx_instance.h"
#include "game/services/device/haptic.h"
#include "game/walls/blocks/wall_block_hit.h"
#include "game/walls/match/wall_collapse_fx.h"
#include "game/walls/match/wall_impact_fx.h"
#include "tests/game/allocations.h"
#include "tests/game/presentation/drawn_test.h"
#include "tests/game/walls/blocks/block_wall_test.h"

namespace game {
namespace {

using enum WallWeapon;

// Tests take this point to a block with BlockAt, so they depend on the wall being laid out with a
// block here.
constexpr vec3 InTheWall(5.7f, 1.15f, 0);  // far from all its edges

struct WallDamage : BlockWallTest {
    WallDamage() { RuleOutChance(); }

    // Broken blocks stay in the list with their flag set, so the size of the list is the number
    // that was built.
    static int CountBroken(const BlockWall& wall) {
        return static_cast<int>(wall.Blocks().size()) - wall.IntactCount();
    }
    // The effect may not exist yet, which counts as no pieces. That lets a test ask before
    // anything has fallen.
    static int CountPieces() {
        const WallCollapseFX* effect = WallCollapseFX::Instance();
        return effect ? static_cast<int>(std::ranges::count(effect->Pieces(), true, &WallCollapseFX::Piece::Alive)) : 0;
    }
    // One column stands alone, and the row at this height is shot away but for one block, which is the answer.
    static int32_t Undermine(BlockWall& wall, float height) {
        // The first match has no predecessor, so the loop below relies on HasIntact(NoBlock) being
        // false.
        int32_t last = NoBlock;
        for (int32_t i = 0; i < std::ssize(wall.Blocks()); ++i) {
            // The vertical part of the offset alone decides, so the x of 0 does not matter and
            // blocks are taken along the whole row.
            if (RectOffset({0, height}, wall.Blocks()[i]).y > 0) continue;
            while (wall.HasIntact(last)) Shoot(wall, last);
            // A block is shot only once the next one in its row is found, which leaves the last of
            // them standing. Shooting on sight would drop the column at once.
            last = i;
        }
        return last;
    }
    // Column 4 gets both its rows, and the other slots keep level 0.
    static WallBuildState OneColumn(int level) {
        WallBuildState state = Uniform(0);
        for (const int row : {0, 1}) state.Set(4, row, level);
        return state;
    }
};

TEST_F(WallDamage, EachWeaponBreaksEachMaterialAfterSoManyHits) {
    const struct {
        int level;
        WallWeapon weapon;
        int hits;
        float neighbourLoss;  // in hit points after the first hit, of a block that touches it beyond the splash
    } cases[] = {{WoodLevel, Rifle, 1, 0},       {WoodLevel, Shotgun, 2, 0},   {BrickLevel, Rifle, 2, 0.5f},
                 {BrickLevel, Shotgun, 4, 0.2f}, {MetalLevel, Rifle, 3, 0.5f}, {MetalLevel, Shotgun, 9, 0.175f}};
    // With the splash gone, what a neighbour loses here is the share passed on by contact.
    WallTuning::Current().ShotgunSplashRadius = 0;
    for (const auto& [level, weapon, hits, neighbourLoss] : cases) {
        SCOPED_TRACE(testing::Message() << "level " << level << ", weapon " << static_cast<int>(weapon));
        BlockWall& wall = Build(Uniform(level));
        const int32_t block = wall.BlockAt(InTheWall);
        // The ray starts one unit in front of the block's centre and runs on through it, so it
        // tells whether the block still has a collider.
        const Ray through{wall.BlockWorldCenter(block) - WorldForward, WorldForward};
        for (int hit = 0; hit < hits; ++hit) {
            // Asked before each shot, this fails if the block breaks too early. Metal under the
            // shotgun has to stop the ray nine times and let it pass after the ninth hit.
            ASSERT_TRUE(PhysicsWorld::Current().RayCast(through)) << hit;
            Shoot(wall, block, weapon);
            // The loss is compared after the first hit alone, because later hits add to it.
            for (const int32_t neighbour : wall.Supports(block))
                if (const WallBlock& other = wall.Blocks()[neighbour]; hit == 0)
                    EXPECT_NEAR(other.MaxHp - other.Hp, neighbourLoss, 1e-5f);
        }
        // This would also fail if an earlier case's wall were still standing, hence the DestroyNow
        // at the end of the loop.
        EXPECT_FALSE(PhysicsWorld::Current().RayCast(through));
        EXPECT_EQ(CountBroken(wall), 1);
        wall.GetObject().DestroyNow();
    }
}

TEST_F(WallDamage, ARocketAndAPelletsSplashReachAsFarAsTheirRadius) {
    const struct {
        int level;
        WallWeapon weapon;
        float radius, atHit, atRadius;  // in hit points
    } cases[] = {{WoodLevel, Rocket, 0.75f, 4.5f, 1.35f},
                 {BrickLevel, Rocket, 0.75f, 3.6f, 1.08f},
                 {MetalLevel, Rocket, 0.75f, 3, 0.9f},
                 {WoodLevel, Shotgun, 0.16f, 0.175f, 0.175f}};
    // Blocks that the rocket leaves without support could otherwise fall too, while the loop below
    // expects nothing but splash damage.
    WallTuning::Current().CollapseEnabled = false;
    for (const auto& [level, weapon, radius, atHit, atRadius] : cases) {
        SCOPED_TRACE(testing::Message() << "level " << level << ", weapon " << static_cast<int>(weapon));
        BlockWall& wall = Build(Uniform(level));
        const int32_t struck = wall.BlockAt(InTheWall);
        const vec3 point = wall.BlockWorldCenter(struck);
        Shoot(wall, struck, weapon);
        // A rocket breaks the struck block in all three materials, while one pellet leaves wood
        // standing.
        EXPECT_EQ(wall.IsBroken(struck), weapon == Rocket);
        int reached = 0;
        for (const WallBlock& block : wall.Blocks()) {
            const float distance = RectDistance(point, block);
            // The struck block contains the point and takes the direct hit, which does not follow
            // the splash curve.
            if (distance == 0) continue;
            // Damage falls in a straight line from the point to the radius, then stops. A rocket
            // on wood at distance 0.375 is halfway, so it takes Lerp(4.5, 1.35, 0.5) = 2.925.
            const float damage = distance <= radius ? Lerp(atHit, atRadius, distance / radius) : 0;
            reached += damage > 0;
            ASSERT_NEAR(block.Hp, std::max(block.MaxHp - damage, 0.f), 1e-4f) << distance;
        }
        // Without this the loop could pass on a wall where no neighbour was within the radius.
        EXPECT_GT(reached, 1);
    }
}

TEST_F(WallDamage, AWallTakesABulletOnceEveryPelletAndNothingOfItsOwnSide) {
    // Both walls are built from the same state, so one block index serves for both.
    BlockWall &wall = Build(Uniform(MetalLevel)), &own = Build(Uniform(MetalLevel), false);
    const int32_t block = wall.BlockAt(InTheWall);
    int impacts = 0;
    const Subscription onChanged = wall.OnChanged.Subscribe([&](BlockWall&) { ++impacts; });
    for (const WallWeapon weapon : {Rifle, Shotgun}) {
        // Begin opens a new shot, and the two hits on the wall that follow belong to it. That is
        // what the wall has to tell apart by weapon.
        WallShot::Begin(nullptr, weapon);
        for (BlockWall* target : {&wall, &wall, &own}) target->OnHit(block, InTheWall, WorldForward);
    }
    // The rifle's second hit is the same bullet and is ignored, which gives 1. Both shotgun hits
    // count as pellets, which gives 2 more.
    EXPECT_EQ(impacts, 3);
    // The subscription watches the other wall, so this one is checked through its block.
    EXPECT_FALSE(own.Blocks()[block].IsDamaged());
}

TEST_F(WallDamage, ABrickKnocksOutOthersOnceForEachBlastAndDamagedNeighboursCrumble) {
    WallTuning& tuning = WallTuning::Current();
    // A chance above 1 leaves nothing to the draw, and equal minimum and maximum fix the number of
    // extra blocks at 2.
    tuning.BrickChunkChance = {2, 2};
    tuning.BrickChunkExtraMin = tuning.BrickChunkExtraMax = 2;
    tuning.ShotgunSplashRadius = 0;
    BlockWall& wall = Build(Uniform(BrickLevel));
    WallShot::Begin(nullptr, Rifle);  // All pellets below belong to this blast.
    // Two blocks some way apart are shot until they break, both within the one blast.
    for (const float x : {5.7f, 8.5f})
        for (const int32_t block = wall.BlockAt({x, 1.15f, 0}); wall.HasIntact(block);) Shoot(wall, block, Shotgun);
    // Two blocks were shot and two knocked out. Were the extras granted for each broken brick, the
    // sum would be 2 + 4.
    EXPECT_EQ(CountBroken(wall), 2 + 2);
    // Four blocks are gone, but only two pieces fly.
    EXPECT_EQ(CountPieces(), 2);

    // Knocking out is switched off again, so that what goes now goes by crumbling.
    tuning.BrickChunkChance = {};
    tuning.ChipFallProb = {0, 2, 0};
    // This is the other end of the wall, away from the holes made above, so the neighbours still
    // stand and can be counted.
    const int32_t block = wall.BlockAt({-5.7f, 1.15f, 0});
    while (wall.HasIntact(block)) Shoot(wall, block);
    // Bullets that break a brick also damage the blocks touching it, so when it goes, each of its
    // supports crumbles.
    EXPECT_EQ(wall.CrumbledTotal(), std::ssize(wall.Supports(block)));
}

TEST_F(WallDamage, WhatLosesItsLastSupportFallsBouncesAndGoes) {
    BlockWall& wall = Build(OneColumn(WoodLevel));
    const int32_t last = Undermine(wall, 0.95f);
    EXPECT_EQ(CountPieces(), 0) << "one block holds up all the rest";
    // Taken before the last shot, this still includes the block that is about to be shot.
    const int standing = wall.IntactCount();
    Shoot(wall, last);
    // The row that was shot away reaches above this height too, so it counts among the broken.
    // Blocks below it must stay.
    for (const WallBlock& block : wall.Blocks()) ASSERT_EQ(block.Broken, block.LogicalY.y > 0.95f);
    // The shot block breaks without becoming a piece, hence the 1. If 40 blocks stood and 15 are
    // left, 24 pieces must be falling.
    ASSERT_EQ(CountPieces(), standing - 1 - wall.IntactCount());

    Pass(0.5);
    const auto renderers = WallCollapseFX::Instance()->GetObject().GetComponentsInChildren<Renderer>();
    // The pieces share one renderer with one submesh, so their boxes lie one after another in the
    // same index list.
    ASSERT_EQ(renderers.size(), 1);
    const MeshData& mesh = renderers[0]->GetMesh()->GetData();
    ASSERT_EQ(mesh.submeshes.size(), 1);
    const std::vector<uint32_t>& indices = mesh.submeshes[0];
    // A box has 12 triangles, so 36 indices. Box n is paired with entry n of Pieces(), which
    // relies on the live pieces filling the first entries.
    for (size_t i = 0; i < 36 * static_cast<size_t>(CountPieces()); i += 3) {
        const vec3 a = mesh.positions[indices[i]], b = mesh.positions[indices[i + 1]],
                   c = mesh.positions[indices[i + 2]];
        // The cross product gives the side that the winding faces. On a box it must point away
        // from the centre, so its product with the way from the centre to a corner is positive.
        ASSERT_GT(glm::dot(glm::cross(b - a, c - a), a - WallCollapseFX::Instance()->Pieces()[i / 36].Pos), 0)
            << "it faces outward";
    }

    Pass(1.5);
    // Some pieces may be gone by now, 2 seconds after the fall, so just the live ones are checked.
    // The rest must be gone 0.4 seconds later.
    for (const WallCollapseFX::Piece& piece : WallCollapseFX::Instance()->Pieces())
        if (piece.Alive)
            EXPECT_TRUE(piece.Pos.y > 0 && piece.Pos.y < 0.9f && piece.Pos.z > 0) << "it lies behind the wall";
    Pass(0.4);
    EXPECT_EQ(CountPieces(), 0);
}

TEST_F(WallDamage, PiecesBeyondTheLimitAreDropped) {
    for (int i = 0; i < 300; ++i) WallCollapseFX::Queue({0, 1, 0}, vec3(1), NoRotation, {}, {}, 1, 0);
    // Of the 300 queued, 44 find no place. Which ones are dropped is not checked.
    EXPECT_EQ(CountPieces(), 256);
    WallCollapseFX::Clear();
    EXPECT_EQ(CountPieces(), 0);
}

TEST_F(WallDamage, RifleHitsScarAndPopABrickButOnlyWhatIsDrawnRebuildsTheMesh) {
    // The damage is kept small so that the brick outlasts five bullets.
    WallTuning::Current().RifleDamage = 0.1f;
    BlockWall& wall = Build(Uniform(BrickLevel));
    const int32_t index = wall.BlockAt(InTheWall);
    // Being a reference, this shows the block's state after each hit without another lookup.
    const WallBlock& block = wall.Blocks()[index];
    // The turn starts at 12 degrees, grows by 3 with each hit and stops at 21, so the fifth hit
    // changes nothing. Its sign is left open.
    for (const float degrees : {12, 15, 18, 21, 21}) {
        Shoot(wall, index);
        EXPECT_FLOAT_EQ(std::abs(block.PopYaw), degrees);
    }
    EXPECT_GT(block.BackScar.Radius, 0.225f);
    EXPECT_EQ(block.FrontScar.Radius, 0);
    // The five bullets have pushed the block as deep as it goes, which is a fraction of its own
    // thickness.
    EXPECT_FLOAT_EQ(block.Offset.z, block.Size.z * BlockWall::MaxPushDepth());

    // Hits leave the merged mesh for the next frame to rebuild, so the version is read before that
    // frame and again after it.
    const uint32_t version = wall.MergedMesh()->GetVersion();
    application->Frame();
    const uint32_t afterHits = wall.MergedMesh()->GetVersion();
    EXPECT_GT(afterHits, version);
    Pass(1);
    // A second of further frames without a hit must not rebuild the mesh, although the block's
    // pose is still asked for below.
    EXPECT_EQ(wall.MergedMesh()->GetVersion(), afterHits);
    EXPECT_FLOAT_EQ(BlockWall::ImpactPose(block).Angle, block.PopYaw);
}

TEST_F(WallDamage, TheSkinBesideAHoleTearsAtItsOtherNeighbourAndDrops) {
    WallTuning::Current().ShotgunSplashRadius = 0;
    BlockWall& wall = Build(Uniform(MetalLevel));
    const int32_t hole = wall.BlockAt(InTheWall);
    // The hole will lie to the left of this block, so its skin has to hang on its right, which is
    // the hinge of 1 expected below.
    const WallBlock& right = wall.Blocks()[wall.Blocks()[hole].Right];
    while (wall.HasIntact(hole)) Shoot(wall, hole, Shotgun);
    Pass(0.4);
    EXPECT_TRUE(right.MetalTearing && !right.MetalSkinDropped);
    EXPECT_EQ(right.MetalHinge, 1);
    // The skin still hangs at 0.4 seconds and has dropped at 0.55, which brackets the moment
    // between the two.
    Pass(0.15);
    EXPECT_TRUE(right.MetalSkinDropped);
}

TEST_F(WallDamage, ABulletIntoThePlateStopsNoSkinThatIsTearing) {
    WallTuning::Current().ShotgunSplashRadius = 0;
    // The bullet must hit the plate without breaking it, or there would be no skin to follow.
    WallTuning::Current().RifleDamage = 0.01f;
    // A plate that was hit before the hole opened keeps its skin. One that is hit 0.2 seconds into
    // the tearing still loses it on time.
    for (const bool isPosedBefore : {true, false}) {
        BlockWall& wall = Build(Uniform(MetalLevel));
        const int32_t hole = wall.BlockAt(InTheWall), besideIt = wall.Blocks()[hole].Right;
        if (isPosedBefore) Shoot(wall, besideIt);
        while (wall.HasIntact(hole)) Shoot(wall, hole, Shotgun);
        Pass(0.2);
        if (!isPosedBefore) Shoot(wall, besideIt);
        // Together with the pass above this makes 0.6 seconds, beyond the 0.55 by which an
        // undisturbed skin is gone.
        Pass(0.4);
        EXPECT_EQ(wall.Blocks()[besideIt].MetalSkinDropped, !isPosedBefore);
    }
}

TEST_F(WallDamage, EachMaterialShowsItsHitAndItsHole) {
    std::set<std::string> shown;
    // Six names need a hit and a break from each material. Wood, which breaks at the first bullet
    // by default, must therefore outlast one here.
    WallTuning::Current().RifleDamage = 0.9f;
    for (const int level : {WoodLevel, BrickLevel, MetalLevel}) {
        BlockWall& wall = Build(Uniform(level));
        for (const int32_t block = wall.BlockAt(InTheWall); wall.HasIntact(block);) Shoot(wall, block);
        Pass(0.1);
        // The set drops repeated names, so effects left over from an earlier material do no harm.
        for (const VFXInstance* effect : application->scenes->FindComponents<VFXInstance>())
            shown.insert(effect->GetObject().GetName());
    }
    EXPECT_EQ(shown.size(), 6);
}

TEST_F(WallDamage, OnlyHeavyHitsOnThePlayersWallShakeAndNotTwiceInAMoment) {
    Haptic::ActivateHaptic(true);
    int shakes = 0;
    const Subscription onHeavyHit = WallImpactFX::OnHeavyHit().Subscribe([&] { ++shakes; });
    const auto play = [](WallWeapon weapon, int broken, bool playerWall) {
        WallImpactFX::PlayImpact({}, WallMaterial::Brick, weapon, broken, playerWall);
    };
    // On the other side's wall, a rocket gives a light haptic but no shake.
    play(Rocket, 5, false);
    EXPECT_EQ(Haptic::GetCount(Haptic::Impact::Light), 1);
    Pass(0.3);
    // The bullet itself is too light to shake, yet the rocket right after it falls into the same
    // moment and is held back too.
    play(Rifle, 1, true);
    play(Rocket, 5, true);
    EXPECT_EQ(shakes, 0);
    Pass(0.3);
    // After 0.3 seconds the next impact counts again, and a rocket is heavy even if it breaks
    // nothing.
    play(Rocket, 0, true);
    EXPECT_EQ(shakes, 1);
}

// The first hits of a run fill the pools of effects and sounds, which the later ones use again.
TEST_F(WallDamage, AHitAllocatesNothing) {
    constexpr int Hits = 60;
    BlockWall& wall = Build(Uniform(4));
    const auto countAllocations = [&] {
        // The same wall is built again in place, so the second run starts from whole blocks and
        // keeps the containers that the first one filled.
        wall.Build(wall.Layout(), wall.State(), true, WallAssets::BlockMaterial());
        // This cast lies outside the counted part, so that nothing a first cast after the rebuild
        // may set up is charged to a hit.
        PhysicsWorld::Current().RayCast({});
        // The fixed seed makes both runs hit the same blocks in the same order, so the warm-up
        // covers what the counted run needs.
        RandomStream chance(1);
        size_t allocations = 0;
        for (int i = 0; i < Hits; ++i) {
            const int32_t block = chance.Range(0, static_cast<int>(wall.Blocks().size()));
            allocations += CountAllocations([&] {
                WallShot::DamageMultiplierSingle(wall.Blocks()[block].Hit);
                Shoot(wall, block, static_cast<WallWeapon>(i % 3));
            });
            Pass(0.05);
        }
        return allocations;
    };
    WallCollapseFX::Queue({}, vec3(1), NoRotation, {}, {}, 0, 0);
    // The result of this run is dropped, since it is the one that may allocate.
    countAllocations();
    Pass(5);
    EXPECT_EQ(countAllocations(), 0);
    // Zero allocations would prove little if the shots did nothing, so the blocks broken and the
    // effects shown are checked as well.
    EXPECT_GT(CountBroken(wall), 50);
    EXPECT_FALSE(Scenes::Current().FindComponents<VFXInstance>().empty());
}

struct DrawnWalls : Drawn<WallDamage> {
    // The calls of the next picture that draw blocks, without their shadows.
    int CountCalls() {
        // The frame comes first because it brings the meshes up to date, and drawing then fills
        // the counts that are read below.
        application->Frame();
        Graphics::Current().DrawFrame();
        return static_cast<int>(std::ranges::count_if(Graphics::Current().GetCounts().calls, [](const DrawCall& call) {
            return call.material == WallAssets::BlockMaterial() && !call.isShadow;
        }));
    }
};

TEST_F(DrawnWalls, AWallIsOneCallAndAllFallingPiecesAreAnother) {
    OpenGraphics();
    SceneObject::Create("Camera").AddComponent<Camera>().GetTransform().SetPosition({0, 2, -30});
    Build(Uniform(4));
    EXPECT_EQ(CountCalls(), 1);
    BlockWall& column = Build(OneColumn(WoodLevel));
    EXPECT_EQ(CountCalls(), 2);

    // The argument is evaluated first, so the row is already shot away when its last block is hit.
    Shoot(column, Undermine(column, 1));
    ASSERT_GT(CountPieces(), 10);
    EXPECT_EQ(CountCalls(), 3);
    // Pieces are gone within 2.4 seconds of falling, so their call disappears and the two walls
    // remain.
    Pass(3);
    EXPECT_EQ(CountCalls(), 2);
}

}  // namespace
}  // namespace game
