/*
 * Plays the level road and the experience bar in the running menu and compares what the player
 * sees with what he is paid. A test puts experience straight into the inventory and opens the
 * road, which runs its marker, pays what is due and then frees its exit. The bar moves separately,
 * once the end of a currency flight is announced by hand. Kills, early closing and overlapping
 * animations must neither lose nor double a reward.
 */
#include "engine/content/content.h"
#include "game/core/ids/constants.h"
#include "game/items/counters/currency_animations_controller.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/progression/levels/progress_manager.h"
#include "game/screens/roads/level_road/new_level_up_screen.h"
#include "game/services/scene_data/data_manager.h"
#include "tests/game/screens/menu_test.h"

namespace game {
namespace {

// The first levels take 45, 65 and 85 experience. Level 2 brings 50 coins and 3 gems.
struct LevelRoadTest : MenuTest {
    ProgressManager& Progress() { return Get<ProgressManager>(); }
    void Learn(int experience) { Get<InventoriesManager>().AddItem(Constants::ExpItemId, experience, {}); }
    // The task is forgotten, so the screen is not there yet on return. Frames have to pass before
    // Road() may follow the element's pointer.
    void Open() { ui().ShowUiElement<NewLevelUpScreen>(UiLayers::Screens).Forget(); }
    void Close() { ui().HideUiElement<NewLevelUpScreen>(); }
    SceneObject& Road() { return ui().GetUiElement<NewLevelUpScreen>()->GetObject(); }
    std::vector<ProgressLevelView*> Levels() { return Road().GetComponentsInChildren<ProgressLevelView>(); }

    // Tells the experience bar that experience has flown in.
    void Land() {
        Get<DataManager>()
            .GetData<CurrencyAnimationsController>(CurrencyAnimationsController::DataID)
            ->CompleteAction.Raise(
                ProggresInfo{Progress().CurrentExp(), Progress().CurrentLevel(), Progress().MaxExp()});
    }
};

TEST_F(LevelRoadTest, PaysWhatItShowsASecondAfterTheMarkerHasRun) {
    // 45 fills the first level and leaves 13 of the next 65, which is the 0.2 that the marker is
    // measured by below.
    Learn(45 + 13);
    Land();
    // The card says claimed while the inventory still holds 500 coins. The grant, 500 + 50, comes
    // before the exit opens.
    Play(R"(
        wait-shown "Top level/Level/Badge"
        tap "Top level/Level"
        wait 0.2
        expect-text Milestone[2]/Way/Prize/Card/Caption Reward for level 2
        expect-text Milestone[2]/Way/Prize/Card/Rewards/Coins/Amount x50
        expect-not Milestone[2]/Way/Prize/Card/Rewards/Case
        expect-not Milestone[2]/Way/Prize/Card/Claimed
        expect-not Milestone[1]/Way
        wait 4.5
        expect Milestone[2]/Way/Prize/Card/Claimed
        expect Milestone[3]/Way/Prize/Card/Rewards/Case
        expect-blocked Exit
        expect-item SoftCurrencyId 500
        wait-for Exit 1
        expect-item SoftCurrencyId 550
        expect-item HardCurrencyId 23
        expect-not "Top level/Level/Badge"
        wait-text "Top level/Coins" 550
    )");
    const auto levels = Levels();
    ASSERT_EQ(levels.size(), 11u);
    // The lower edge of a level is its badge, and the marker stands a fifth of the way to the next one.
    const auto corners = static_cast<RectTransform&>(levels[1]->GetTransform()).GetWorldCorners();
    EXPECT_NEAR(Road().FindBelow("Marker")->GetTransform().GetPosition().y, std::lerp(corners[0].y, corners[1].y, 0.2f),
                0.01f);
}

TEST_F(LevelRoadTest, SurvivesFastTapsAndPaysOnceAcrossKills) {
    Learn(45);
    Pass(3);  // The experience is saved.
    // The kills come during the run, just before the grant, and just after it.
    for (const double seconds : {2.0, 4.9, 5.2}) {
        // Each round opens the road on what the last kill left saved, so a lost or doubled reward
        // would show in the final sums.
        Open();
        Pass(seconds);
        KillAndRestart();
        WaitForMenu();
    }
    Play("hammer \"Top level/Level\" 30");
    for (int tap = 0; tap < 150; ++tap) Play("tap-if-there \"Top level/Level\"\n tap-if-there Exit");
    Play("wait 7\n expect-item SoftCurrencyId 550\n expect-item HardCurrencyId 23");
}

// The parameter is the number of frames after which the road is closed.
struct InterruptedLevelsTest : LevelRoadTest, testing::WithParamInterface<int> {};

TEST_P(InterruptedLevelsTest, KeepsTheRewardForTheNextOpening) {
    // Loads of three frames let the closing at frame 0 fall into the building of the road.
    application->content->framesForEachLoad = 3;
    Learn(45);
    Open();
    while (!ui().ContainsUiElement<NewLevelUpScreen>()) application->Frame();
    for (int frame = 0; frame < GetParam(); ++frame) application->Frame();
    Close();
    // A closed road must not pay late, so the coins stay at 500 until it is opened again.
    Play("wait 6\n expect-item SoftCurrencyId 500");

    Open();
    Pass(0.5);
    // Badges left over from the interrupted opening would show here, and would make more than 11
    // at the end.
    EXPECT_TRUE(Road().FindBelow("Badges")->GetChildren().empty());
    Play("wait-for Exit\n expect-item SoftCurrencyId 550");
    EXPECT_EQ(Levels().size(), 11u);
    EXPECT_EQ(Road().FindBelow("Badges")->GetChildren().size(), 11u);
}
INSTANTIATE_TEST_SUITE_P(Frames, InterruptedLevelsTest, testing::Values(0, 100, 280));

// The screen is opened at the end of a frame here, when its canvas has no size yet.
TEST_F(LevelRoadTest, BeginsAtThePlayersLevel) {
    Open();
    Play("wait 0.5\n expect-blocked Exit");
    const auto window = static_cast<RectTransform&>(Road().FindBelow("List")->GetTransform()).GetWorldCorners();
    const float height = Levels().front()->GetTransform().GetPosition().y;
    // Corner 0 is the lower edge of the window and corner 1 the upper one, so 0.5 is its middle.
    EXPECT_NEAR((height - window[0].y) / (window[1].y - window[0].y), 0.5, 0.1);
}

// That is more than twice of what a busy player has after half a year.
TEST_F(LevelRoadTest, NobodyReachesTheLastLevelInAYear) {
    Learn(120'000);
    EXPECT_LT(Progress().CurrentLevel(), Progress().MaxLevel());
    EXPECT_LT(Progress().CurrentExp(), Progress().MaxExp());
}

TEST_F(LevelRoadTest, OpensAndClosesBehindTheLastLevel) {
    Learn(400'000);
    // With all rewards taken beforehand the road has nothing to pay, and its exit must still come
    // free.
    Progress().TryReceiveProgressRewards();
    ASSERT_EQ(Progress().LastRewardedLevel(), Progress().MaxLevel());

    Open();
    Play("wait 0.2\n expect-blocked Exit\n wait 1.2\n expect-state Exit Active");
    EXPECT_EQ(std::ssize(Levels()), Progress().MaxLevel());
}

TEST_F(LevelRoadTest, TheMarkerEndsOnTopWhenTheLastLevelIsFull) {
    while (Progress().CurrentLevel() < Progress().MaxLevel()) Learn(100);
    Progress().TryReceiveProgressRewards();
    // However much is left over, the marker must stop at 1, the upper edge of the last level.
    Learn(20'000);
    Open();
    Pass(3);
    const auto last = static_cast<RectTransform&>(Levels().back()->GetTransform()).GetWorldCorners();
    const float height = Road().FindBelow("Marker")->GetTransform().GetPosition().y;
    EXPECT_NEAR((height - last[0].y) / (last[1].y - last[0].y), 1, 0.01);
}

TEST_F(LevelRoadTest, TheBarWrapsOnceForANewLevel) {
    Learn(45 + 65 + 17);
    Land();
    // Two levels are gained, yet the bar fills only once, to 45/45, and goes on to level 3, where
    // 17 of 85 give the fill of 0.2.
    Play(R"(
        wait 0.9
        expect-text "Top level/Level/Number" 1
        wait 0.4
        expect-text Level/Experience 45/45
        expect-text "Top level/Level/Number" 3
        wait 1.5
        expect-text Level/Experience 17/85
        expect-fill "Fill area/Fill" 0.2
    )");
}

TEST_F(LevelRoadTest, AnOvertakenAnimationOfTheBarWritesNothing) {
    Learn(50);
    Land();
    Pass(0.5);
    Progress().TryReceiveProgressRewards();
    Play("wait 1\n expect-not \"Top level/Level/Badge\"\n expect-text Level/Experience 5/65");

    // 5 + 70 fill the 65 of level 2 and leave 10. The later 10 make it 20 of 85.
    Learn(70);
    Land();
    Pass(0.8);
    Learn(10);
    Land();
    // The first animation would be 1.2 seconds old here, about the age at which the number
    // changes, so a 3 could only come from the overtaken one.
    Play("wait 0.4\n expect-text \"Top level/Level/Number\" 2\n wait 2.5\n expect-text Level/Experience 20/85");
}

}  // namespace
}  // namespace game
