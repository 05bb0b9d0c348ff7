// How block walls come into a duel: in place of the barricades, with a wall made for the opponent, and with barrels.
#include "game/walls/match/wall_match.h"

#include <gmock/gmock.h>

#include "engine/physics/physics_world.h"
#include "engine/physics/rigidbody.h"
#include "engine/render/renderer.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/wall_meta/wall_economy.h"
#include "game/wall_meta/wall_manager.h"
#include "game/walls/match/barrel_stack_controller.h"
#include "game/walls/match/wall_bot_builder.h"
#include "game/walls/phys_obj.h"
#include "tests/game/authored.h"
#include "tests/game/walls/blocks/block_wall_test.h"

namespace game {
namespace {

struct WallMatchTest : BlockWallTest {
    // Disabled renderers are left out, so cover that is merely hidden counts as gone.
    static std::vector<std::string> NameWhatIsSeen(const SceneObject& object) {
        std::vector<std::string> names;
        for (const Renderer* renderer : object.GetComponentsInChildren<Renderer>())
            if (renderer->IsEnabled()) names.push_back(renderer->GetObject().GetName());
        return names;
    }
    WallBuildState CreateBotWall(const WallBuildState& player, int league, int match) {
        return WallBotBuilder::Create(layout, player, league, match, chance);
    }
    // A stack that always appears.
    static BarrelStackController& AddStack(const std::string& fields, const vec3& position = vec3(0)) {
        // The object stays inactive until its fields and position are set, because the stack
        // decides on activation whether and where it appears.
        SceneObject& object = SceneObject::InstantiateInactive(Content::Load<SceneObject>("walls/barrel_stack"));
        auto& stack = *object.GetComponent<BarrelStackController>();
        EXPECT_THAT(ReadAuthored(R"({ "_spawnChance": 2, )" + fields + "}", stack), testing::IsEmpty());
        object.GetTransform().SetPosition(position);
        object.SetActive(true);
        return stack;
    }

    const WallLayout& layout = WallLayout::Default();
    // The starter state is made from the layout, which therefore has to be declared before it.
    const WallBuildState starter = WallBuildState::CreateStarter(layout);
    // Each bot wall draws from this one stream, so its outcome depends on the calls made before it
    // in the same test.
    RandomStream chance{1};
};

TEST_F(WallMatchTest, TheBlockWallTakesThePlaceOfAllOlderCoverOnlyWhileTheFeatureIsOn) {
    SceneObject& barricade = Create("walls/wood", {0, 0, 2});
    const std::vector<std::string> older = NameWhatIsSeen(barricade);
    WallFeatureData::Current().wallEnabled = false;
    EXPECT_FALSE(WallMatch::Spawn(&barricade, true));
    EXPECT_EQ(NameWhatIsSeen(barricade), older);

    WallFeatureData::Current().wallEnabled = true;
    // Bricks everywhere differ from the starter wall, so equal slots below prove that the wall was
    // built from the manager's state.
    WallManager::Instance()->CheatSetAll(BrickLevel);
    const BlockWall* wall = WallMatch::Spawn(&barricade, true);
    EXPECT_EQ(WallMatch::PlayerWall(), wall);
    EXPECT_EQ(wall->State().Slots, WallManager::Instance()->State().Slots);
    EXPECT_THAT(NameWhatIsSeen(barricade), testing::ElementsAre("WallMesh"));
    // Rays sweep the whole width in steps of 10 cm and report all they meet, so a collider of the
    // older cover is found even behind a block. In the gap they may meet nothing.
    for (float x = -10; x < 10; x += 0.1f)
        for (const RayHit& hit : PhysicsWorld::Current().RayCastAll({{x, 0.5f, 0}, WorldForward}))
            ASSERT_TRUE(hit.object->IsBelow(wall->GetObject())) << hit.object->GetPath();

    // Behind a column the cap of 50 drops to 28, while in the gap it stays as it was given.
    EXPECT_EQ(WallBotRules::BlindLuckCap({2, 1.2f, 0}, 50), 28);
    EXPECT_EQ(WallBotRules::BlindLuckCap({0, 1.2f, 0}, 50), 50) << "he stands in the gap";
}

TEST_F(WallMatchTest, TheOpponentGetsThePlayersPointsAndMoreFromHisThirdMatchOn) {
    WallBuildState player = starter;
    // Points are the sum of the levels: the starter wall has 5, and raising one slot from 1 to 4
    // adds 3.
    player.Set(2, 0, 4);  // 8 points
    // The first two matches give the starter wall whatever the player owns. Later ones give 10
    // points against the player's 8, and the boosted matches 6 and 11 give 14; match 7 shows that
    // the boost doesn't last.
    const struct {
        int match, points;
        bool boosted;
    } cases[] = {{1, 5, false}, {2, 5, false}, {3, 10, false}, {6, 14, true}, {7, 10, false}, {11, 14, true}};
    for (const auto& [match, points, boosted] : cases) {
        const WallBuildState wall = CreateBotWall(player, 0, match);
        EXPECT_EQ(WallBotBuilder::PlayerPoints(wall), points) << match;
        // The builder keeps the figures of its latest wall, so they have to be read before the
        // next one is made.
        EXPECT_EQ(WallBotBuilder::LastPoints(), points) << match;
        EXPECT_EQ(WallBotBuilder::LastBoosted(), boosted) << match;
        EXPECT_EQ(wall.Slots == starter.Slots, match <= 2) << match;
    }
}

TEST_F(WallMatchTest, TheOpponentBuildsByThePlayersRulesAndWideEnough) {
    WallTuning::Current().BotMinSizeRatio = 0.8f;
    WallBuildState player = Uniform(1);
    player.Set(3, 0, 0);
    player.Set(3, 1, 0);
    // The builder draws at random, so the rules are checked on many walls.
    for (int i = 0; i < 50; ++i) {
        const WallBuildState wall = CreateBotWall(player, 2, 3);
        ASSERT_GE(WallBotBuilder::BuiltCount(wall), 16);
        for (int column = 0; column < layout.ColumnCount(); ++column) {
            // An upper slot needs a built one below it, and a lower slot needs its inner
            // neighbour; a negative Inner marks a column that has none.
            ASSERT_TRUE(wall.Get(column, 1) == 0 || wall.Get(column, 0) > 0);
            ASSERT_TRUE(wall.Get(column, 0) == 0 || layout.Inner[column] < 0 || wall.Get(layout.Inner[column], 0) > 0);
        }
    }

    const WallBuildState inFirstArena = CreateBotWall(Uniform(MetalLevel), 0, 3);
    EXPECT_EQ(WallBotBuilder::BuiltCount(inFirstArena), 8) << "the outer columns are locked";
    // Eight slots at level 5 make 40 points.
    EXPECT_EQ(WallBotBuilder::LastPoints(), 8 * MetalLevel);

    // If a neighbour has to reach level 2 first, some points go into raising slots, so fewer are
    // built: at least 14 instead of 16.
    WallEconomy::Current().AdjacencyNeedState = 2;
    EXPECT_GE(WallBotBuilder::BuiltCount(CreateBotWall(player, 2, 3)), 14) << "he raises only what lets him go on";
}

TEST_F(WallMatchTest, BarrelsLineUpWithTheirWallAndFallTogether) {
    // This stack has to be added before the arena is completed, as those added afterwards do
    // appear.
    EXPECT_FALSE(AddStack(R"("_side": "Left")").IsActive()) << "there are none in the first arena";
    Get<ArenaManager>().ForceCompleteCurrentArena();
    const auto &left = AddStack(R"("_side": "Left")"), &right = AddStack(R"("_side": "Right")"),
               &enemys = AddStack(R"("_side": "Right", "_wall": "Enemy")", {0, 0, 198}),
               &inTheGap = AddStack(R"("_side": "None")"), &inTheWay = AddStack(R"("_side": "None")", {2, 0, 0});
    BlockWall& wall = Build(starter);
    // The stacks were there before the wall, and this call makes them line up with it, so the wall
    // has to be built by now.
    BarrelStackController::SetWall(BarrelStackWall::Player, &wall);

    const Bounds blocks = *wall.TryGetIntactWorldBounds();
    EXPECT_NEAR(left.TryGetBarrelsWorldBounds()->max.x, blocks.min.x - 0.06f, 1e-4f);
    EXPECT_NEAR(right.TryGetBarrelsWorldBounds()->min.x, blocks.max.x + 0.06f, 1e-4f);
    // Only the player's wall was announced, so the stack that belongs to the other one stays where
    // it was put.
    EXPECT_EQ(enemys.GetTransform().GetPosition().x, 0);
    EXPECT_TRUE(inTheGap.IsActive());
    // At x = 2 there is a column of the wall, so a stack that lines up with neither side gives
    // way, while the one at x = 0 stands in the gap.
    EXPECT_THAT(NameWhatIsSeen(inTheWay.GetObject()), testing::IsEmpty());

    const Transform& top = left.GetObject().Find("Top")->GetTransform();
    const vec3 start = top.GetLocalPosition();
    // Only a lower barrel is hit; the top one has to come down because the stack falls as a whole.
    left.GetObject().Find("Left")->GetComponent<Legacy::PhysObj>()->Hit({}, WorldForward, 0, 0);
    Pass(1);  // There is no ground.
    EXPECT_LT(top.GetLocalPosition().y, 0);
    // Switching the stack off and on puts it back together. A second later the barrel is exactly
    // where it began, so it is also at rest again.
    left.GetObject().SetActive(false);
    left.GetObject().SetActive(true);
    Pass(1);
    EXPECT_EQ(top.GetLocalPosition(), start);
}

}  // namespace
}  // namespace game
