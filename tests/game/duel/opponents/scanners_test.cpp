/*
 * Sets up box colliders as cover and bodies and checks what two scanners and the opponent's mind
 * make of them. Raising OnPhaseChanged sets the scanners to work: the bot's scanner looks in
 * PlayerShooting, the player's in PlayerHiding. What the bot's scanner finds goes on to RBot,
 * whose decisions are read back from the BotScreen record. The bots here belong to no scene and
 * never arrive, so where a test needs the end of a run, it reports it to the mind itself.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/application.h"
#include "engine/content/content_folder.h"
#include "engine/physics/collider.h"
#include "engine/scene/container.h"
#include "engine/scene/scene_object.h"
#include "game/duel/opponents/aim_helper.h"
#include "game/duel/opponents/bot_movement.h"
#include "game/duel/opponents/bot_screen.h"
#include "game/duel/opponents/r_bot.h"
#include "game/duel/opponents/scanners/bot_safe_zone_scanner.h"
#include "game/duel/opponents/scanners/player_scanner.h"
#include "tests/game/duel/idle_controller.h"

namespace game::Legacy {
namespace {

using testing::ElementsAre;
using testing::FloatNear;

class ScannersTest : public testing::Test {
protected:
    ScannersTest() {
        // The opponent's bodies stand at z = 200 behind cover at 198, the player's at 0 behind
        // cover at 2. So 195 and 5 both lie on the other side of the cover, where the rival looks
        // from. The last argument makes eight cells to a metre.
        scanner.SetMapBounds({-12, 12}, {0, 3}, 195, 8);
        playerScanner.SetMapBounds({-12, 12}, {0, 3}, 5, 8);
    }

    // From x to x, from the ground up.
    static BoxCollider& AddBox(int layer, float from, float to, float height, float z) {
        SceneObject& object = SceneObject::Create("Box");
        object.SetLayer(layer);
        auto& box = object.AddComponent<BoxCollider>();
        // A box from -4 to 0 with a height of 2.5 gets its centre at x = -2, y = 1.25 and a size
        // of 4 by 2.5, so it stands on the ground.
        box.SetBox({(from + to) / 2, height / 2, z}, {to - from, height, 0.5f});
        return box;
    }
    void Pass(double seconds) {
        for (double time = 0; time < seconds; time += 0.02) application.Frame(0.02);
    }

    // The order of these members matters: the controller registers its GameManager in the
    // application's container, and the scanners are created when both are there.
    Application application{{.data = {}, .content = GetContentFolder()}};
    IdleController controller{*application.container};
    GameManager& gameManager = controller;
    BotSafeZoneScanner& scanner = SceneObject::Create("Scanner").AddComponent<BotSafeZoneScanner>();
    PlayerScanner& playerScanner = SceneObject::Create("Player scanner").AddComponent<PlayerScanner>();
};

TEST_F(ScannersTest, FindsCoveredStretches) {
    AddBox(CoverLayer, -4, 0, 2.5f, 198);    // hides a fighter
    AddBox(CoverLayer, 5, 6.5f, 2.5f, 198);  // too
    AddBox(CoverLayer, 8, 11, 0.9f, 198);    // is too low
    Pass(0.02);
    EXPECT_THAT(scanner.GetSafeSegments(0, 1, 4), ElementsAre()) << "nobody scans before the player's turn";

    gameManager.OnPhaseChanged.Raise(GamePhase::PlayerShooting);
    const std::vector<Segment> segments = scanner.GetSafeSegments(0, 1, 4);
    ASSERT_EQ(segments.size(), 2u);
    // Distances count from 4, the last argument: the cover at 5 is 1 away, the one that ends at 0
    // is 4 away. The tolerance of 0.4 is about three cells of the map.
    EXPECT_NEAR(segments[0].x, 5, 0.4) << "the nearest comes first";
    EXPECT_NEAR(segments[0].y, 6.5, 0.4);
    EXPECT_NEAR(segments[1].x, -4, 0.4);
    EXPECT_EQ(BotSafeZoneScanner::GetBestDirection(segments, 4), 1) << "more cover, though farther away";
    // The stretch around -2 begins about half a metre inside the edge of its cover at -4.
    EXPECT_NEAR(scanner.GetCurrentSegment(-2).x, -3.5, 0.4);
    // Behind the cover of 0.9 there is no stretch to stand in, and the answer is an empty segment,
    // not an error.
    EXPECT_EQ(scanner.GetCurrentSegment(9), Segment(0));
    // Between the covers, from 0 to 5, nothing hides a fighter, and the lowest value on the way
    // counts.
    EXPECT_EQ(scanner.GetMinValueOnSegment({-3, 6}), 0) << "the way leads through the open";
}

TEST_F(ScannersTest, SeesTheOpponent) {
    AddBox(CoverLayer, -4, 0, 1, 198);
    BoxCollider& body = AddBox(BodyLayer, -2.5f, -2, 1.8f, 200);
    // The first look needs no frame: Visible is asked right after the phase is raised.
    gameManager.OnPhaseChanged.Raise(GamePhase::PlayerShooting);
    EXPECT_EQ(scanner.Visible(), VisibleLevel::FullyVisible) << "he looks over his cover";

    const struct {
        float height;
        VisibleLevel visible;
    } cases[] = {{1, VisibleLevel::Hidden}, {1.1f, VisibleLevel::PartiallyVisible}, {2, VisibleLevel::FullyVisible}};
    // The cover is 1 high, so a body of 1 is hidden, one of 1.1 shows a strip of 0.1, and one of 2
    // shows its upper half.
    for (const auto& [height, visible] : cases) {
        body.SetBox({-2.25f, height / 2, 200}, {0.5f, height, 0.5f});
        Pass(0.12);
        EXPECT_EQ(scanner.Visible(), visible) << height;
    }

    gameManager.OnPhaseChanged.Raise(GamePhase::PlayerHiding);
    body.SetBox({8, 1, 200}, {2, 2, 0.5f});
    Pass(0.3);
    // The last look saw a body 0.5 wide and 1 above its cover: 4 by 8 cells. A new look at the box
    // in the open, 2 by 2, would give 16 by 16.
    EXPECT_EQ(scanner.BotVisibleCount(), 4 * 8) << "he remembers the last look while it is his turn";
}

TEST_F(ScannersTest, FindsPlacesWhereAPoseIsCovered) {
    AddBox(CoverLayer, -4, 0, 1.5f, 198);
    gameManager.OnPhaseChanged.Raise(GamePhase::PlayerShooting);

    // 1 m wide and high, with the head in the middle.
    BotScanPose pose{.worldWidth = 1, .worldHeight = 1, .pixelWidth = 4, .pixelHeight = 4, .pixels = PosePixels(16)};
    // Pixels are numbered row * 4 + column from the ground up. Rows 0 and 1 are full; in rows 2
    // and 3 only columns 1 and 2 are set.
    for (int pixel : {0, 1, 2, 3, 4, 5, 6, 7, 9, 10, 13, 14}) pose.pixels.Set(pixel);
    const BotScanPose adapted = pose.Adapt(8, 0.1f, 0.35f);
    EXPECT_EQ(adapted.pixelWidth, 8);
    // Each pixel becomes two by two. Cell (2, 7) comes from column 1, row 3, pixel 13, which is
    // set; cell (0, 5) comes from column 0, row 2, pixel 8, which is not.
    EXPECT_TRUE(adapted.IsSet(0, 3) && adapted.IsSet(2, 7)) << "the body and the head";
    EXPECT_FALSE(adapted.IsSet(0, 5)) << "the air beside the head";

    const SideMap& map = scanner.GetMap();
    // The pose reaches half a metre to each side of its point. At -2 it fills -2.5 to -1.5; at
    // -0.3 it would reach 0.2, past the cover's end at 0; at 11.9 it would reach 12.4, past the
    // map's 12.
    EXPECT_TRUE(ScanFitsAt(map, {-2, 0}, adapted));
    EXPECT_FALSE(ScanFitsAt(map, {-0.3f, 0}, adapted)) << "he looks out at the side";
    EXPECT_FALSE(ScanFitsAt(map, {-2, 1.4f}, adapted)) << "and above";
    EXPECT_FALSE(ScanFitsAt(map, {11.9f, 0}, adapted)) << "beyond the map";

    const std::vector<BotScanPose> poses{adapted};
    const auto nearby = FindNearbySafePositions(map, poses, {0, 0}, 2);
    ASSERT_FALSE(nearby.empty());
    // Places are sorted by distance from the given point. The nearest has the pose from -1 to 0,
    // flush with the edge of the cover; the last lies at the limit of 2.
    EXPECT_NEAR(nearby.front().point.x, -0.5, 0.2);
    EXPECT_NEAR(nearby.back().point.x, -2, 0.2);

    size_t fitting = 0;
    for (int row = 0; row < map.GetHeight(); ++row)
        for (int column = 0; column < map.GetWidth(); ++column)
            fitting += ScanFitsAt(map, map.MatrixToWorldPosition(column, row), adapted);
    // With a single pose there is one place for each cell where it fits, so trying every cell must
    // give the same number.
    EXPECT_EQ(FindAnySafePositions(map, poses).size(), fitting);
}

TEST_F(ScannersTest, ASeenOpponentWritesHisPlanIntoTheDebugRecord) {
    // Without a BotScreen there is no record, and S gives null; creating the component is enough
    // to have it written.
    EXPECT_EQ(BS::S(), nullptr);
    const auto& screen = SceneObject::Create("Record").AddComponent<BotScreen>();
    AddBox(CoverLayer, 3, 7, 2.5f, 198);
    AddBox(BodyLayer, -0.3f, 0.3f, 1.7f, 200);
    gameManager.OnPhaseChanged.Raise(GamePhase::PlayerShooting);
    Pass(0.15);
    EXPECT_EQ(screen.Visible, VisibleLevel::FullyVisible);
    EXPECT_EQ(screen.ViziblePoints, scanner.BotVisibleCount());

    SceneObject bot;  // in no scene, so he only plans
    auto& movement = bot.AddComponent<BotMovement>();
    // The choice may fall on either strategy, so a fresh mind is asked twenty times. The negative
    // time until the player's shot means that he can shoot already.
    for (int turn = 0; turn < 20; ++turn) {
        RBot mind(bot.GetTransform(), movement, scanner);
        mind.SetInfo({.Visible = VisibleLevel::FullyVisible, .TimeToPlayerCanShot = -1, .Risky = 100});
        EXPECT_THAT(screen.ExpStrategy, testing::AnyOf(ExpStrategy::Run, ExpStrategy::TrickRun));
    }
    EXPECT_EQ(screen.ActionReason, BotActionReason::Exposed);
    // The bot stands at 0 and the cover begins at 3; its middle is 5.
    EXPECT_NEAR(screen.DistanceToZone, 3, 0.4);
    EXPECT_NEAR(screen.nextRunPose, 5, 0.5) << "one of the game's own poses fits in the middle of the cover";
}

TEST_F(ScannersTest, AHiderReactsToBeingSeenAndToALongQuietTimeButNotOnHisWay) {
    using enum VisibleLevel;
    using enum BotActionReason;
    auto& screen = SceneObject::Create("Record").AddComponent<BotScreen>();
    AddBox(CoverLayer, -3, 3, 2.5f, 198);
    gameManager.OnPhaseChanged.Raise(GamePhase::PlayerShooting);

    SceneObject bot;  // in no scene, so he never arrives
    auto& movement = bot.AddComponent<BotMovement>();
    for (const int risky : {0, 100}) {
        RBot mind(bot.GetTransform(), movement, scanner);
        const auto think = [&](VisibleLevel visible, float unseen, float untilShot) {
            mind.SetInfo({visible, unseen, untilShot, risky});
            return screen.ActionReason;
        };
        // The record outlives the mind of the previous round, so it is set back here; otherwise an
        // old reason would pass for a new one.
        screen.ActionReason = StartIntention;
        EXPECT_EQ(think(FullyVisible, 0, 2), StartIntention) << "the player can't shoot yet";
        EXPECT_EQ(think(FullyVisible, 0, 0.5f), StartIntention);
        EXPECT_EQ(think(Hidden, 6, -1), StartIntention);
        EXPECT_EQ(think(PartiallyVisible, 0, -1), Exposed);
        // The quiet time that makes him move lies between 6.9 and 7.1. At 6.9 the record simply
        // keeps its last reason.
        EXPECT_EQ(think(Hidden, 6.9f, -8), Exposed);
        EXPECT_EQ(think(Hidden, 7.1f, -8), WantToChange);
        // Whoever has played before stays in his place, and so is free to react at once.
        EXPECT_EQ(think(FullyVisible, 0, -9), risky == 0 ? WantToChange : Exposed);
        // The bot can't arrive, so the end of his move is reported by hand. Only then does being
        // seen count again for the one who was on his way.
        mind.WantToChangeStrategyFinished();
        EXPECT_EQ(think(FullyVisible, 0, -9), Exposed);
    }
}

TEST_F(ScannersTest, AHiderFleesAgainWhenHeComesBackIntoFullView) {
    using enum VisibleLevel;
    auto& screen = SceneObject::Create("Record").AddComponent<BotScreen>();
    AddBox(CoverLayer, 3, 7, 2.5f, 198);
    gameManager.OnPhaseChanged.Raise(GamePhase::PlayerShooting);
    SceneObject bot;  // in no scene, so he never arrives
    RBot mind(bot.GetTransform(), bot.AddComponent<BotMovement>(), scanner);
    const auto beginsToFlee = [&](VisibleLevel visible) {
        // A plan to flee writes a distance of zero or more, so -1 shows afterwards whether a new
        // plan was made in this call.
        screen.DistanceToZone = -1;
        mind.SetInfo({.Visible = visible, .TimeToPlayerCanShot = -1, .Risky = 100});
        return screen.DistanceToZone >= 0;
    };
    EXPECT_TRUE(beginsToFlee(FullyVisible));
    EXPECT_FALSE(beginsToFlee(FullyVisible)) << "he is on his way";
    EXPECT_FALSE(beginsToFlee(Hidden));
    // Until this call he counts as on his way, and even full view starts no second flight.
    mind.ExposedStrategyFinished();
    EXPECT_FALSE(beginsToFlee(PartiallyVisible)) << "he looks out of his cover";
    EXPECT_TRUE(beginsToFlee(FullyVisible)) << "he has slid on into a gap";
}

TEST_F(ScannersTest, TheAimPassesThroughItsTarget) {
    const Transform& muzzle = SceneObject::Create("Muzzle").GetTransform();
    const vec3 direction = AimHelper::GetRequiredRotation(muzzle, muzzle, {3, 1, -200}, 0) * vec3(0, 0, 1);
    // The shot from the origin crosses the plane z = -200 at (3, 1), which is 1 beside a target at
    // (2, 1).
    const vec2 miss = AimHelper::GetDistanceFromEnemyOnZPlane(vec3(0), direction, {2, 1, -200});
    EXPECT_NEAR(miss.x, 1, 0.01);
    EXPECT_NEAR(miss.y, 0, 0.01);
    // A direction along x never meets a plane of constant z, so the miss is infinite instead of a
    // division's accident.
    EXPECT_TRUE(std::isinf(AimHelper::GetDistanceFromEnemyOnZPlane(vec3(0), {1, 0, 0}, {2, 1, -200}).x));
}

TEST_F(ScannersTest, ShootsAtThePlayersCover) {
    SceneObject& player = SceneObject::Create("Player");
    player.GetTransform().SetPosition({2, 0, 0});
    gameManager.OnPhaseChanged.Raise(GamePhase::PlayerHiding);
    EXPECT_EQ(playerScanner.GetShootPoint(player.GetTransform(), 1), vec3(2, 0, 0)) << "nothing covers him";

    AddBox(CoverLayer, -4, 4, 1.5f, 2);
    AddBox(BodyLayer, 1.8f, 2.2f, 1.4f, 0);
    Pass(0.12);
    EXPECT_FALSE(playerScanner.IsPlayerVisible());
    // The point scatters around the player, by up to 1.4 sideways and 0.2 in height, so one sample
    // would prove little.
    for (int i = 0; i < 50; ++i) {
        const vec3 point = playerScanner.GetShootPoint(player.GetTransform(), 0.9f);
        EXPECT_THAT(point.x, FloatNear(2, 1.4f));
        EXPECT_THAT(point.y, FloatNear(0, 0.2f));
    }
    // The first body, 1.4 high, stays below the cover of 1.5; this one rises 0.7 above it.
    AddBox(BodyLayer, 1.5f, 2.5f, 2.2f, 0);
    Pass(0.12);
    EXPECT_TRUE(playerScanner.IsPlayerVisible());
}

}  // namespace
}  // namespace game::Legacy
