#pragma once
// The game's services with the wall feature on, and walls to shoot at.
#include "engine/base/random.h"
#include "game/wall_meta/wall_feature.h"
#include "game/wall_meta/wall_tuning.h"
#include "game/walls/blocks/block_wall.h"
#include "game/walls/mesh/wall_assets.h"
#include "game/walls/wall_shot.h"
#include "tests/game/duel/duel_test.h"

namespace game {

inline constexpr int WoodLevel = 1, BrickLevel = 3, MetalLevel = 5;

struct BlockWallTest : DuelTest {
    BlockWallTest() { WallFeatureData::Current().wallEnabled = true; }

    // All slots have this level.
    static WallBuildState Uniform(int level) {
        WallBuildState state(WallLayout::Default().SlotCount());
        std::ranges::fill(state.Slots, level);
        return state;
    }
    // The wall is the player's, so that shots without a projectile, which count as the opponent's, hurt it.
    static BlockWall& Build(const WallBuildState& state, bool isPlayerWall = true) {
        auto& wall = SceneObject::Create("Wall").AddComponent<BlockWall>();
        wall.MergeColumns = true;
        wall.Build(WallLayout::Default(), state, isPlayerWall, WallAssets::BlockMaterial());
        return wall;
    }
    // Blocks break only by damage from now on, and fall only for lack of support.
    static void RuleOutChance() {
        WallTuning& tuning = WallTuning::Current();
        tuning.BrickChunkChance = {};
        tuning.ChipFallProb = {};
        tuning.BoardFallProb = 0;
    }
    // A new shot strikes the middle of the block.
    static void Shoot(BlockWall& wall, int32_t block, WallWeapon weapon = WallWeapon::Rifle) {
        WallShot::Begin(nullptr, weapon);
        wall.OnHit(block, wall.BlockWorldCenter(block), WorldForward);
    }
};

}  // namespace game
