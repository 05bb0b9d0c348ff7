/*
 * Follows cups from the inventory to the road, where a marker runs up to the owned amount before
 * rewards are paid, and on to the home panel and the arena list. Tests grant cups directly, open
 * the road by script or through the UiManager, and compare heights of markers and nodes, coin
 * amounts and the number of currency sprays. LastTrophy keeps the highest count already dealt
 * with, which is why a second visit or a loss of cups pays nothing again.
 */
#include <gmock/gmock.h>

#include "engine/content/content.h"
#include "engine/scene/scenes.h"
#include "engine/ui/label.h"
#include "game/core/ids/constants.h"
#include "game/items/counters/currency_animations_controller.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/progression/cases/cases_config.h"
#include "game/screens/roads/arena_road/roadmap_screen.h"
#include "game/screens/roads/arena_road/roudmap_reward_screen.h"
#include "game/screens/roads/temp_arena_controller.h"
#include "game/screens/shell/main_menu_screen.h"
#include "tests/game/screens/menu_test.h"

namespace game {
namespace {

using testing::ElementsAre;

// The first section has its nodes at 20, 40, 60 and 80 cups, and the first of them gives 100 coins.
struct ArenaRoadTest : MenuTest {
    ArenaManager& Arenas() { return Get<ArenaManager>(); }
    int AmountOf(int32_t item) { return Get<InventoriesManager>().GetItemAmount(item); }
    // The cups go straight into the inventory, without a duel being counted, and their rewards
    // stay unpaid until the road is opened or the reward is asked for.
    void Win(int cups) { Get<InventoriesManager>().AddItem(Constants::TrophiesCurrencyId, cups, {}); }
    // The result is dropped, so the screen may not exist yet when this returns. Let time or frames
    // pass before using Road() or Sections().
    void Open() { ui().ShowUiElement<RoadmapScreen>(UiLayers::Screens).Forget(); }
    void Close() { ui().HideUiElement<RoadmapScreen>(); }
    SceneObject& Road() { return ui().GetUiElement<RoadmapScreen>()->GetObject(); }
    std::vector<RoadmapView*> Sections() { return Road().GetComponentsInChildren<RoadmapView>(); }
    float HeightOf(std::string_view name) { return Road().FindBelow(name)->GetTransform().GetPosition().y; }
    // The index starts at 0, whereas the names in the scripts start at 1: index 0 is
    // "Section[1]/Body/Node 1".
    float HeightOfNode(int index) { return Sections()[0]->MiniRewardViews()[index]->ProgressPoint().GetPosition().y; }
    size_t CountSprays() { return application->scenes->FindComponents<CurrencyAnimation>().size(); }
};

TEST_F(ArenaRoadTest, PaysOnceAfterTheMarkerHasRun) {
    Win(30);
    // While the marker runs, the exit is blocked and the coins are still the 500 from the start.
    Play("tap Safe/Arena\n wait 0.5\n expect-blocked Exit\n expect-item SoftCurrencyId 500");
    EXPECT_EQ(Arenas().LastTrophy(), 0);
    Play(R"(
        wait-for Exit
        expect-item SoftCurrencyId 600
        expect-text Current/Tag/Cups 30
        expect "Section[1]/Body/Node 1/Card/Claimed"
        expect-not "Section[1]/Body/Node 2/Card/Claimed"
    )");
    // 30 cups are halfway between the nodes at 20 and 40.
    EXPECT_NEAR(HeightOf("Best"), (HeightOfNode(0) + HeightOfNode(1)) / 2, 0.01f);
    EXPECT_EQ(CountSprays(), 1u) << "The grant must not start a second spray.";

    // On the second visit there is nothing left to run or pay, so the exit has to be free within
    // 0.1 seconds and the coins stay at 600.
    Play("wait-text \"Top level/Coins\" 600\n tap Exit\n wait-for Safe/Arena\n tap Safe/Arena\n wait 0.2");
    Play("wait-for Exit 0.1\n expect \"Section[1]/Body/Node 1/Card/Claimed\"\n expect-item SoftCurrencyId 600");
    EXPECT_EQ(CountSprays(), 0u);
}

// Paging back to Desert before closing shows that the list returns to the player's arena and not
// to the page seen last.
TEST_F(ArenaRoadTest, TheArenaListOpensAtThePlayersOwnArena) {
    Play(R"(
        given arena 3
        wait-for-menu
        tap-through
        tap Arena/Badge
        wait 2
        expect Pager/Content/Peak
        expect-not Pager/Content/Yard
        tap Pager/Back
        wait 2
        expect Pager/Content/Desert
        tap "Arena list/Safe/Close"
        wait 0.5
        tap Arena/Badge
        wait 2
        expect Pager/Content/Peak)");
}

TEST_F(ArenaRoadTest, ShowsFiveSectionsAheadWithANodeForEachStage) {
    Open();
    Pass(0.2);
    // The points are counted over two openings, since a road that is built again without removing
    // the old points would double them.
    const size_t points = Road().FindBelow("Points")->GetChildren().size();
    Close();
    Open();
    Pass(0.2);
    EXPECT_EQ(Road().FindBelow("Points")->GetChildren().size(), points);

    const auto sections = Sections();
    ASSERT_EQ(sections.size(), 5u);
    EXPECT_EQ(sections[1]->MiniRewardViews().size(), Arenas().ArenaConfig().IntermediateABRewards.size());
    std::vector<int> marks;
    for (const auto& node : sections[1]->MiniRewardViews()) marks.push_back(node->Trophies());
    // The second section runs from 100 to 250 cups in five steps of 30; the fifth is the last
    // view, checked apart from the four between.
    EXPECT_THAT(marks, ElementsAre(130, 160, 190, 220));
    EXPECT_EQ(sections[1]->LastMiniRewardView().Trophies(), 250);
    EXPECT_LT(HeightOfNode(3), sections[1]->GetTransform().GetPosition().y);
    // With no cups yet, the marker rests a little below the first node.
    EXPECT_NEAR(HeightOf("Best"), HeightOfNode(0) - 1.2f, 0.01f);
    Play("scroll-to \"Section[2]/Body/Node 1/Card/Amount\"\n expect-text \"Section[2]/Body/Node 1/Card/Amount\" x150");
}

// The seventh arena is the first one again, under another name.
TEST_F(ArenaRoadTest, EachArenaIsCalledAsOnTheHomeScreen) {
    const auto getName = [&](int section) {
        // With at(), a road of fewer than six sections ends the test with an exception instead of
        // a read past the end.
        return Sections().at(section)->GetObject().Find("Body/Banner/Card/Name")->GetComponent<Label>()->GetText();
    };
    for (const std::string step : {"given arena 6", "given arena 7"}) {
        Play(step + "\n wait-for-menu");
        Open();
        Pass(0.2);
        EXPECT_EQ(getName(4), "Storm keep");
        EXPECT_EQ(getName(5), "Stone yard");
        Close();
    }
    // The home screen is still at the arena of the last step, and its name has to match the
    // section at index 5.
    Play("wait 1\n expect-text Arena/Name Stone yard");
}

TEST_F(ArenaRoadTest, LeavesTheOwnedCupsBehindTheMarkerAfterLosses) {
    Win(30);
    // Claiming at 30 before the loss leaves the road nothing to pay, so its exit is free at once.
    // The 10 cups lost then put the current marker on the node at 20, while the best one stays
    // above it.
    Arenas().TryGetArenaReward(30);
    Get<InventoriesManager>().RemoveItem(Constants::TrophiesCurrencyId, 10, {});
    Open();
    Play("wait 0.2\n wait-for Exit 0.1\n expect-text Current/Tag/Cups 20");
    EXPECT_NEAR(HeightOf("Current"), HeightOfNode(0), 0.01f);
    EXPECT_GT(HeightOf("Best"), HeightOf("Current"));
    EXPECT_EQ(Arenas().LastTrophy(), 30);
}

TEST_F(ArenaRoadTest, TheEndOfASectionBringsTheArenaAndAKey) {
    // 100 cups are the end of the first section, so the league index moves from 0 to 1 and the
    // banner of the first section alone, of these two, gets its check.
    Win(100);
    Open();
    Pass(2.5);
    EXPECT_EQ(Arenas().SelectedLeagueIndex(), 1);
    EXPECT_EQ(AmountOf(Constants::SilverKey), 1);
    EXPECT_TRUE(Sections()[0]->GetObject().Find("Body/Banner/Card/Check")->IsActive());
    EXPECT_FALSE(Sections()[1]->GetObject().Find("Body/Banner/Card/Check")->IsActive());
}

// The parameter is the number of frames after which the road is closed and opened again.
struct InterruptedRoadTest : ArenaRoadTest, testing::WithParamInterface<int> {};

TEST_P(InterruptedRoadTest, BuildsOneRoadPaysOnceAndUnlocksTheExit) {
    // Loads that last three frames stretch the building of the road, so that an early close can
    // fall in the middle of it.
    application->content->framesForEachLoad = 3;
    Win(30);
    Open();
    while (!ui().ContainsUiElement<RoadmapScreen>()) application->Frame();
    // Frames are counted from the moment the screen is there, not from the call of Open.
    for (int frame = 0; frame < GetParam(); ++frame) application->Frame();
    Close();
    application->Frame();
    Open();
    // A second after reopening, the coins must still be unpaid and the exit blocked: the run
    // starts anew. The 2 seconds after the exit is free give a second payment time to show up.
    Play("wait 1\n expect-item SoftCurrencyId 500\n expect-blocked Exit\n wait-for Exit\n wait 2");
    EXPECT_EQ(Sections().size(), 5u);
    EXPECT_EQ(AmountOf(Constants::SoftCurrencyId), 600);
}
INSTANTIATE_TEST_SUITE_P(Frames, InterruptedRoadTest, testing::Values(0, 4, 8, 60));

TEST_F(ArenaRoadTest, TheRewardPopupSumsItsItemsAndLetsTheCurrenciesFly) {
    auto* popup = ui().ShowUiElement<RoudmapRewardScreen>(UiLayers::Popups).GetResult();
    // Cards of different kinds share one entry, so 3 and 4 make x7. Coins and gems fly in one
    // spray each, which gives the 2 at the end; the cards and the case add none.
    popup->Initialize({Make<ItemReward>(Constants::SoftCurrencyId, 50), Make<ItemReward>(Constants::HardCurrencyId, 5),
                       Make<ItemReward>(UID::Hash("Kestrel"), 3), Make<ItemReward>(UID::Hash("OldBoots"), 4),
                       Make<CaseReward>()});
    Play(R"(
        wait 0.5
        expect-text Rewards/Coins/Amount x50
        expect-text Rewards/Gems/Amount x5
        expect-text Rewards/Cards/Amount x7
        tap Collect
        wait-gone "Road rewards"
    )");
    EXPECT_EQ(CountSprays(), 2u);
}

TEST_F(ArenaRoadTest, TheHomePanelMarksARewardThatIsNear) {
    TempArenaController& panel = *ui().GetUiElement<MainMenuScreen>()->GetTempArenaController();
    Play("expect-not \"Next reward/Pin\"");
    // One cup short of the first node at 20.
    Win(19);
    panel.NextRewardView(true);
    Play("wait 1\n expect-sprite \"Next reward/Pin/Icon\" icons/coin");
    const auto& marker = static_cast<RectTransform&>(panel.GetObject().FindBelow("Next reward")->GetTransform());
    const auto& bar = static_cast<RectTransform&>(panel.GetObject().FindBelow("Fill")->GetTransform());
    // The node at 20 of the section's 100 cups lies at 0.2 - 0.5 = -0.3 of the width, measured
    // from the middle of the bar.
    EXPECT_NEAR(marker.GetAnchoredPosition().x, -0.3f * bar.GetSize().x, 0.01f);

    // Selecting the arena takes the pin away and shows the progress itself, 19 of 100 cups.
    panel.SelectArena();
    Play("wait 0.1\n expect-not \"Next reward/Pin\"\n expect-fill Arena/Bar/Fill 0.19");
}

TEST_F(ArenaRoadTest, TheListHasACardForEachArena) {
    // Two wins and a loss, so that a count of all duels, 3, could not pass for the wins.
    for (const bool isVictory : {true, true, false}) Arenas().IncreasePlaysAmount(isVictory);
    Play("tap Arena/Badge\n wait-for Current/Number\n expect-text Current/Number ARENA 1\n expect-text Current/Wins 2");
    Play("expect-count Back/Name " + std::to_string(Arenas().GetArenaCount()));
    const auto getHeight = [&](std::string_view name) {
        return application->scenes->FindObject(name)->GetTransform().GetPosition().y;
    };
    EXPECT_GT(getHeight("Arena list/Safe/Content/Current"), getHeight("Arena list/Safe/Content/Pager"))
        << "Below an arena, his own numbers look like those of that arena.";
    Play("tap Safe/Close\n wait-for Play");
}

}  // namespace
}  // namespace game
