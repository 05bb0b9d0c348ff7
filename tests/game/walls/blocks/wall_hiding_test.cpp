// What the opponent makes of a block wall.
#include "game/duel/opponents/scanners/bot_safe_zone_scanner.h"
#include "game/walls/match/wall_match.h"
#include "tests/game/duel/idle_controller.h"
#include "tests/game/walls/blocks/block_wall_test.h"

namespace game::Legacy {
namespace {

struct BehindAWall : BlockWallTest {
    BehindAWall() {
        // The members are built before this body runs, so the wall already stands when the first
        // scan is made.
        scanner.SetMapBounds({-12, 12}, {0, 3}, 195, 8);
        Scan();
    }
    // Raising the two phases in this order makes the scanner look afresh. Its answers are read
    // after this, so a test that changes the wall or places the opponent has to scan again.
    void Scan() const {
        gameManager.OnPhaseChanged.Raise(GamePhase::PlayerHiding);
        gameManager.OnPhaseChanged.Raise(GamePhase::PlayerShooting);
    }

    IdleController controller{*application->container};
    const GameManager& gameManager = controller;
    BotSafeZoneScanner& scanner =
        *SceneObject::Instantiate(*Content::Load<SceneObject>("scenes/duel").FindBelow("Scanners"))
             .GetComponent<BotSafeZoneScanner>();
    BlockWall& wall = *WallMatch::Spawn(&Create("walls/brick", {0, 0, 198}), false);  // the starter wall
};

TEST_F(BehindAWall, HeFindsPlacesBehindEachColumnAndNoneInTheOpen) {
    int left = 0, right = 0, low = 0;
    for (const BotPosePlace& place : scanner.FindNearbySafePositions({0, 0}, 12)) {
        // A block at half a metre above the ground proves there is cover at this x; a place in the
        // gap or beyond the wall's ends would give NoBlock.
        ASSERT_NE(wall.BlockAt({place.point.x, 0.5f, 0}), NoBlock) << place.point.x;
        ++(place.point.x < 0 ? left : place.point.x < 2.2f ? right : low);
        if (place.point.x > 2.2f) EXPECT_LT(place.pose->moveDirection.y, 0) << "he ducks behind the low column";
    }
    EXPECT_TRUE(left > 0 && right > 0 && low > 0) << left << ", " << right << ", " << low;
}

TEST_F(BehindAWall, HeIsSeenThroughAHoleAtOnceAndNoLongerHidesThere) {
    constexpr vec3 Chest(-1.5f, 1.2f, 198);
    Create("duel/opponent", {Chest.x, 0, 200});
    Pass(0.2);
    Scan();
    ASSERT_EQ(scanner.Visible(), VisibleLevel::Hidden);
    const size_t places = scanner.FindNearbySafePositions({Chest.x, 0}, 0.5f).size();

    // The impact goes straight to the block instead of through the fixture's Shoot, which counts
    // on a wall of the player's, and this one isn't.
    wall.ApplyImpact(wall.BlockAt(Chest), Chest, WorldForward, WallWeapon::Rifle);
    Scan();
    EXPECT_NE(scanner.Visible(), VisibleLevel::Hidden);
    EXPECT_LT(scanner.FindNearbySafePositions({Chest.x, 0}, 0.5f).size(), places);
}

}  // namespace
}  // namespace game::Legacy
