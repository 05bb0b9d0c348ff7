/*
 * Runs the result prefab in a started game and checks the booking, the order of its lines and the
 * way out to the next screen. Open instantiates the prefab and Show begins the presentation, which
 * goes on over time; scripts therefore wait for an element before they tap or read it. Coins,
 * duels and tokens are read from the managers, so the booking is checked apart from what is
 * displayed. The adverts come from a test double or are skipped.
 */
#include "game/duel/result/final_screens.h"

#include <gmock/gmock.h>

#include "engine/scene/scenes.h"
#include "game/core/ids/constants.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/items/rewards/rewards_manager.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/progression/cases/cases_manager.h"
#include "game/publisher_sdk/publisher_kit.h"
#include "game/publisher_sdk/test_adverts.h"
#include "game/screens/shell/new_bot_screen.h"
#include "game/shop/adverts/advertisement_manager.h"
#include "game/tokens/tokens_manager.h"
#include "game/ui/framework/ui_manager.h"
#include "game/wall_meta/wall_feature.h"
#include "tests/game/game_test.h"

namespace game {

using testing::HasSubstr;

struct FinalScreensTest : GameTest {
    FinalScreensTest() {
        AddAll();
        Start();
        Pass(4);  // into the first duel
    }
    Legacy::FinalScreens& Open() {
        return *SceneObject::Instantiate(Content::Load<SceneObject>("duel/result"))
                    .GetComponent<Legacy::FinalScreens>();
    }
    int32_t Coins() { return Get<InventoriesManager>().GetItemAmount(Constants::SoftCurrencyId); }
    int32_t Duels() { return Get<ArenaManager>().GetTotalGames(GameResult::Total); }
};

TEST_F(FinalScreensTest, ADuelEndsOnce) {
    Legacy::FinalScreens& screens = Open();
    screens.Show(true);
    screens.Show(false);  // the connection was lost, too
    // Only the first outcome is booked: 500 + 60 coins and one duel. The defeat that follows adds
    // neither its 15 coins nor a duel.
    EXPECT_EQ(Duels(), 1);
    EXPECT_EQ(Coins(), 560);
    Play(R"(
        wait-for Result/Screen/Safe/Continue
        expect Victory
        expect-not Defeat
        expect-text Coins/Amount x60
        tap Result/Screen/Safe/Continue
        tap-at 270 870
        wait 8
    )");
    EXPECT_TRUE(Get<UiManager>().ContainsUiElement<NewBotScreen>());
    KillAndRestart();
    EXPECT_EQ(Duels(), 1);
    EXPECT_EQ(Get<TokensManager>().GetTokenAmount(Constants::GiveGameplayMoney), 60);  // The day's chest adds coins.
}

TEST_F(FinalScreensTest, AVideoDoublesTheCoinsOfAWinner) {
    Get<AdvertisementManager>().SkipRV = true;
    Open().Show(true);
    Play(R"(
        wait-for Coins/Double
        tap Coins/Double
        wait 1
        expect-text Coins/Amount x120
        expect-not Coins/Double
    )");
    EXPECT_EQ(Coins(), 620);
    // Of the 120 coins earned, 60 are counted under this token, and the video itself once.
    EXPECT_EQ(Get<TokensManager>().GetTokenAmount(Constants::SoftCurrencyId), 60);
    EXPECT_EQ(Get<TokensManager>().GetTokenAmount(Constants::WatchX2AD), 1);
}

TEST_F(FinalScreensTest, AVideoWithoutAnAnswerKeepsNobodyHere) {
    // The cast relies on the tests running with TestAdverts. Its reply never comes, so the screen
    // has to go on without one: after 20 and another 11 seconds, with a pause between them, the
    // coins are doubled and Continue works.
    static_cast<TestAdverts&>(PublisherKit::GetAdverts()).replies = {{.silence = TestAdverts::Never}};
    Open().Show(true);
    Play(R"(
        wait-for Result/Screen/Safe/Continue
        tap Coins/Double
        wait 20
        pause
        resume
        wait 11
        expect-text Coins/Amount x120
        expect-item SoftCurrencyId 620
        tap Result/Screen/Safe/Continue
        tap-at 270 870
        wait 8
    )");
    EXPECT_TRUE(Get<UiManager>().ContainsUiElement<NewBotScreen>());
}

TEST_F(FinalScreensTest, ShowsItsLinesOneAfterTheOther) {
    // Without the wall there would be no line for Bricks to wait for.
    application->container->GetOrRegister<WallFeatureData>().wallEnabled = true;
    for (const char* name : {"GoldenCase", "WoodenCase", "WoodenCase"})
        Get<RewardsManager>().TryReceive(Make<CaseReward>(UID::Hash(name), 1), InventoryRewardSource()).Forget();
    Legacy::FinalScreens& screens = Open();
    screens.Show(true);
    const double start = application->clock->GetTime();
    // Times count from Show and must ascend, because the loop waits for one name after the other;
    // a name listed too late would be found at once and measured late. From Earnings/Coins to
    // Coins/Double the lines follow a second apart.
    const std::pair<const char*, double> appearances[] = {
        {"Victory", 0.2}, {"Earnings/Coins", 1.2}, {"Screen", 1.5},       {"Bricks", 2.2},
        {"Common", 3.2},  {"Epic", 4.2},           {"Coins/Double", 5.2}, {"Continue", 6.7}};
    // Steps of 0.01 keep the measurement well within the tolerance of 0.1. The wait ends ten
    // seconds after the start, so a line that never appears fails its comparison instead of
    // hanging the test.
    for (const auto& [name, time] : appearances) {
        const std::string path = name;
        while (!application->scenes->FindObject(path) && application->clock->GetTime() < start + 10) Pass(0.01, 0.01);
        EXPECT_NEAR(application->clock->GetTime() - start, time, 0.1) << name;
    }
    Play("expect-not Cases/Rare\nexpect-not Earnings/Gems");
}

TEST_F(FinalScreensTest, ALineThatFailsCostsNoOther) {
    // Both errors are announced before they happen: the failed step and the use of the destroyed
    // object that causes it.
    ExpectError("stage=top_panel");
    ExpectError("an empty reference is used");
    Legacy::FinalScreens& screens = Open();
    // The object goes before Show, so the step for the top panel fails while the later ones must
    // still bring the button and the offer.
    screens.GetObject().FindBelow("Victory")->DestroyNow();
    screens.Show(true);
    Play("wait-for Result/Screen/Safe/Continue\nexpect Coins/Double");
    EXPECT_THAT(log, HasSubstr("Final screen presentation step failed; stage=top_panel"));
}

TEST_F(FinalScreensTest, WhoLosesIsOfferedNoVideo) {
    Open().Show(false);
    Play(R"(
        wait-for Result/Screen/Safe/Continue
        expect-text Defeat/Text Next time, shoot right through the wall!
        expect-text Coins/Amount x15
        expect-not Coins/Double
    )");
}

}  // namespace game
