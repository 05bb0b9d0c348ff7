/*
 * Plays the wall screen through the real menu: its slots, the popup, the menu around it, the
 * tutorial and the drawing kit. A test usually sets up currency, jobs or advert replies first,
 * then opens the wall, acts through a script and checks both what is shown and what the wall
 * manager holds. Setup that the screen should find on opening has to come before OpenWall. Several
 * tests close or unload the screen while a load, a video or an animation is still running.
 */
#include "tests/game/screens/wall/wall_screen_test.h"

#include <gmock/gmock.h>

#include "engine/content/content.h"
#include "engine/ui/canvas.h"
#include "game/core/localization/localization.h"
#include "game/screens/shell/menu_bars.h"
#include "game/screens/wall/kit/wall_ui_assets.h"
#include "game/screens/wall/kit/wall_ui_kit.h"
#include "game/screens/wall/wall_screen.h"
#include "game/tutorial/tutor_screen.h"

namespace game {
namespace {

// ---- slots

TEST_F(WallScreenTest, SlotsShowWhatCanBeDoneWithThem) {
    // Twenty bricks are just enough for the upgrade of (2, 0), which costs 20. Its price stays
    // white and gets an arrow, while the price of (2, 1) can't be met and changes colour.
    Give(Constants::BricksCurrencyId, 20);
    OpenWall();
    Play(R"(
        expect-text Built/Amount 5/20
        expect-text Hint TAP + TO BUILD - TAP BLOCKS TO UPGRADE
        expect-text WallSlot_1_0 + 10 60
        expect-text WallSlot_2_0 20 100 LV. 1
        expect WallSlot_2_0/WallGhostCost/WallLevelBadge/UpgradeArrow
        expect-not WallSlot_2_1/WallGhostCost/WallLevelBadge/UpgradeArrow
        expect WallSlot_1_1/WallSlotLock
        expect-not WallSlot_7_0
        tap WallSlot_1_1
        wait 0.2
        expect-not "Wall popup"
    )");
    const auto priceColor = [](const char* slot) {
        return Find(slot)->FindBelow("Price")->GetComponent<Label>()->GetColor();
    };
    EXPECT_EQ(priceColor("WallSlot_2_0"), Color::White);
    EXPECT_NE(priceColor("WallSlot_2_1"), Color::White);

    // With every block at its highest state there is nothing to buy, so a tap on a slot must open
    // no popup.
    wall().CheatSetAll(WallBuildState::MaxState());
    Play(R"(
        expect-text Built/Amount 20/20
        expect-text WallSlot_9_1 LV. MAX
        tap WallSlot_2_0
        wait 0.2
        expect-not "Wall popup"
    )");
}

TEST_F(WallScreenTest, TheHighestLevelStaysOnItsBlock) {
    wall().CheatSetAll(WallBuildState::MaxState());
    // The length of the level text depends on the language, so the right edge is measured in each
    // one.
    for (const std::string& language : Localization::LanguageCodes()) {
        Localization::SetLanguage(language);
        OpenWall();
        EXPECT_LE(PixelsOf("WallSlot_1_1/WallGhostCost/WallLevelBadge/Level").max.x, PixelsOf("WallSlot_1_1").max.x)
            << language;
        // The wall is left each time, so that the next OpenWall builds its texts in the new
        // language.
        Play("tap ButtonsPanel/Home\n wait-gone WallPreview");
    }
}

TEST_F(WallScreenTest, TheOutlineOfASelectedSlotFadesInFromNothing) {
    OpenWall();
    const auto& outline = *Find("WallSlot_2_0/WallSelectionOutline")->GetComponent<AlphaGroup>();
    // The second round shows that closing the inspection leaves nothing behind that would spoil
    // the next fade.
    for (int time = 0; time < 2; ++time) {
        // At rest the alpha is 1, so a selection has to set it to 0 itself before it fades in.
        EXPECT_EQ(outline.GetAlpha(), 1);
        view().SelectSlot(2, 0, false);
        EXPECT_EQ(outline.GetAlpha(), 0);
        Pass(0.2);
        EXPECT_EQ(outline.GetAlpha(), 1);
        view().CloseInspection();
    }
}

TEST_F(WallScreenTest, TheHintHangsBelowTheWallAndLeavesACloserLookFree) {
    OpenWall();
    // Measured anew on each call, because the hint moves with the view.
    const auto hint = [] { return PixelsOf("Wall screen/Counters/Hint"); };
    EXPECT_LT(hint().max.y, PixelsOf("WallSlot_1_0").min.y);
    EXPECT_GT(hint().max.y, PixelsOf("WallSlot_1_0").min.y - 50);
    preview().SetView(3, {0, 0});
    // Zoomed in, the wall reaches below the picture, so the hint stops at the picture's lower edge
    // instead of following the blocks out of sight.
    EXPECT_NEAR(hint().min.y, PixelsOf("WallPreview").min.y, 1);
}

TEST_F(WallScreenTest, BadgesCountDownAndATapClaimsTheBlock) {
    wall().StartUpgrade(1, 0);
    wall().StartUpgrade(2, 0);
    OpenWall();
    Play(R"(
        expect-text Hint BUILDING 2 BLOCKS - BUILD MORE!
        wait-text WallSlot_1_0/WallJobBadge 0m 25s
    )");
    // The badge stood at 25 seconds, so 26 more finish the job at (1, 0). The longer one at (2, 0)
    // goes on, which is why the hint returns to BUILDING after the claim.
    Pass(26, 0.1);
    Play(R"(
        expect-text WallSlot_1_0/WallJobBadge Claim
        expect-text Hint BLOCKS READY - TAP CLAIM
        tap WallSlot_1_0
        expect-not "Wall popup"
        expect-text Built/Amount 6/20
        expect-text Hint BUILDING... TAP + TO BUILD MORE
    )");
    // The state rises with the claim, not when the time runs out.
    EXPECT_EQ(wall().State().Get(1, 0), 1);
    ASSERT_NE(Find("Wall claim"), nullptr);
    EXPECT_NEAR(PixelsOf("Wall claim").min.y, PixelsOf("WallSlot_1_0").min.y, 10);
}

TEST_F(WallScreenTest, ABlockThatIsPaidForCanBeReachedThoughItsSlotIsLockedByNow) {
    wall().StartUpgrade(1, 0);
    // Only the first job is finished. The second starts afterwards and is still running when the
    // slots become locked, so both kinds of paid job are covered.
    wall().CheatFinishJob();
    wall().StartUpgrade(5, 1);
    // The leagues are raised after both jobs have started, since a locked slot wouldn't take a new
    // one.
    WallEconomy::Current().UnlockLeagueWindow = WallEconomy::Current().UnlockLeagueOuterTop = 4;
    ASSERT_TRUE(wall().IsSlotLocked(1, 0) && wall().IsSlotLocked(5, 1));
    OpenWall();
    // A tap on the finished job claims it at once. A tap on the running one opens the popup with
    // its Instant button.
    Play("tap WallSlot_1_0\n wait 0.5");
    EXPECT_EQ(wall().State().Get(1, 0), 1);
    Play("tap WallSlot_5_1\n wait-for Instant");
}

// ---- the popup

TEST_F(WallScreenTest, QuickTapsOpenThePopupOrBuildAndSpendNothingElse) {
    OpenWall();
    // Moves the view until slot (2, 0) lies where the popup will put its Confirm button, so the
    // later taps of the hammering land on that button. The assertion below makes sure of the
    // overlap.
    Play("pinch 190 585 100 250 0.3\n wait 0.3\n drag 200 500 270 600 0.3\n wait 0.5");
    const int bricks = Count(Constants::BricksCurrencyId), gemsBefore = gems();
    const vec2 finger = PixelsOf("WallSlot_2_0").GetCenter();
    Play("hammer WallSlot_2_0 5\n wait 0.5");
    ASSERT_TRUE(PixelsOf("Window/Confirm").Contains(finger));
    EXPECT_EQ(Count(Constants::BricksCurrencyId), bricks);

    // After the first tap the popup shows Instant, which costs gems. The remaining taps must not
    // reach it.
    Play("wait-for Confirm\n hammer Confirm 5\n wait 0.5\n expect Instant");
    EXPECT_LT(Count(Constants::BricksCurrencyId), bricks);
    EXPECT_EQ(gems(), gemsBefore);
    EXPECT_EQ(wall().SlotJobState(2, 0), WallJobState::Running);
}

TEST_F(WallScreenTest, ThePopupOffersTheNextLevelOnlyToThoseWhoCanPay) {
    // One coin short of the 100 that the upgrade costs, yet enough for the 60 of the empty slot.
    // One popup therefore shows a blocked grey button, the other a green one.
    Give(Constants::SoftCurrencyId, 99);
    OpenWall();
    Play(R"(
        tap WallSlot_2_0
        wait 0.5
        expect-text Before/Damage -8% DMG
        expect-text After/Level LV. 2
        expect-text After/Damage -11% DMG
        expect-text Details/Cost Build time 5m 20 100
        expect-text Confirm Upgrade
        expect-blocked Confirm
        expect-sprite Confirm ui/button_grey
        tap-at 270 400
        expect "Wall popup"
        tap-at 20 120
        expect-not "Wall popup"
        tap WallSlot_1_0
        wait 0.5
        expect-text Before Empty 0% DMG
        expect-text Confirm Build
        expect-sprite Confirm ui/button_green
        tap Window/Close
        wait-for WallSlot_1_0
    )");
}

TEST_F(WallScreenTest, TooFewGemsAndARefusedVideoLeaveTheJobAlone) {
    // One gem short of the 5 that finishing at once costs.
    Give(Constants::HardCurrencyId, 4);
    wall().StartUpgrade(2, 0);
    // The refusal comes after a second, which leaves time to see Instant blocked while the video
    // runs. Both buttons must return afterwards.
    adverts().replies.push_back({.isWatched = false, .seconds = 1});
    OpenWall();
    Play(R"(
        tap WallSlot_2_0
        wait 0.5
        expect-text Instant/Gems 5
        tap Instant
        expect "Not enough currency"
        tap Window/Video
        expect-blocked Instant
        wait-for Window/Video
        wait-for Instant
    )");
    EXPECT_EQ(gems(), 4);
    // The job lasts 300 seconds and the script takes only a few, so more than 290 left means that
    // the refused video took nothing off.
    EXPECT_GT(wall().SlotJobLeft(2, 0), TimeSpan::FromSeconds(290));
}

TEST_F(WallScreenTest, AVideoThatEndsAfterTheScreenClosedStillShortensItsJob) {
    wall().StartUpgrade(2, 0);
    adverts().replies.push_back({.seconds = 1});
    OpenWall();
    Play("tap WallSlot_2_0\n wait 0.5\n tap Window/Video");
    // Leaves the wall while the video is still running, so the reward arrives without a screen or
    // popup to receive it.
    ui().GetUiElement<NewBotScreen>()->OpenMenu();
    Play("wait 2\n expect-not \"Wall popup\"");
    // About two of the 300 seconds have passed by themselves. Less than 150 left is possible only
    // if the video was credited.
    EXPECT_LT(wall().SlotJobLeft(2, 0), TimeSpan::FromSeconds(150));
}

TEST_F(WallScreenTest, APopupThatArrivesAfterTheScreenClosedIsHidden) {
    OpenWall();
    Play("slow-loads 10\n tap WallSlot_1_0");
    // The popup must still be loading here, or the test wouldn't cover a late arrival.
    ASSERT_FALSE(ui().ContainsUiElement<WallPopupView>());
    ui().GetUiElement<NewBotScreen>()->OpenMenu();
    Pass(1);
    // Shows that the load did finish, so the popup is absent because it was hidden and not because
    // it is still on its way.
    EXPECT_TRUE(Content::IsLoaded("screens/wall/popup"));
    EXPECT_FALSE(ui().ContainsUiElement<WallPopupView>());
}

TEST_F(WallScreenTest, APopupThatWasAskedForBeforeTheTabWasLeftServesTheNextVisit) {
    OpenWall();
    // The load outlasts the trip to the home tab and back, so the first request is still open when
    // the second visit begins.
    Play("slow-loads 120\n tap WallSlot_1_0\n tap ButtonsPanel/Home\n wait 0.1\n tap ButtonsPanel/Wall\n wait 0.7");
    ASSERT_FALSE(ui().ContainsUiElement<WallPopupView>());
    // The second tap names another slot and must get its popup from the load that was begun for
    // the first.
    Play("tap WallSlot_2_0\n wait-for Confirm 3");
}

// ---- the menu around it

TEST_F(WallScreenTest, GivesTheMenuBackHoweverItCloses) {
    // By the tab, by destroying the view's object and by the static call: each must restore the
    // menu in full.
    const std::function<void()> closings[] = {
        [&] { Play("tap ButtonsPanel/Home"); },
        [&] { view().GetObject().Destroy(); },
        [&] { WallScreenView::CloseCurrent(true); },
    };
    auto& icons = *Find("Menu/Canvas")->GetComponentsInChildren<Canvas>().back();
    const int order = icons.GetSortingOrder();
    std::vector<bool> visibility;
    // The subscription is kept in a variable so that it lasts through all three closings.
    const Subscription listening =
        WallScreenView::OnVisibilityChanged().Subscribe([&](bool isOpen) { visibility.push_back(isOpen); });
    for (const auto& close : closings) {
        Play("open SettingsScreen\n wait 0.5");
        ui().GetUiElement<NewBotScreen>()->OpenWall();
        Play("wait 0.2\n expect-not Window/Content/Version\n tap SettingsScreen/Window/Close\n wait 0.5");
        EXPECT_FALSE(ui().ContainsUiElement<TopLevelScreen>());
        // Shifts the order while the wall is open, so that the check after closing proves a real
        // restoration. An order that nobody had touched would pass by itself.
        icons.SetSorting(icons.GetSortingLayer(), order + 1);

        close();
        Pass(0.1);
        EXPECT_EQ(WallScreenView::Current(), nullptr);
        EXPECT_EQ(icons.GetSortingOrder(), order);
        EXPECT_TRUE(Scenes::Current().FindObject("Content/Version", Inactive::Include)->IsActiveSelf());
        EXPECT_EQ(Scenes::Current().FindObject("WallPreviewRig", Inactive::Include), nullptr);
        Play("tap-if-there ButtonsPanel/Home\n wait 0.2\n expect \"Top level/Coins\"");
    }
    // One pair of open and closed for each of the three closings, with no repeated notice.
    EXPECT_THAT(visibility, testing::ElementsAre(true, false, true, false, true, false));
}

TEST_F(WallScreenTest, TheTopBarDoesNotOutliveTheMenu) {
    OpenWall();
    // Takes the scene away without closing the wall first, so the usual way out is not run by a
    // tap.
    Scenes::Current().Unload(*ui().GetUiElement<WallScreen>()->GetObject().GetScene());
    Pass(0.2);
    EXPECT_FALSE(ui().ContainsUiElement<TopLevelScreen>());
}

TEST_F(WallScreenTest, TheMenuMayGoWhileABlockSettlesAndThePopupIsOpen) {
    wall().StartUpgrade(1, 0);
    wall().CheatFinishJob();
    OpenWall();
    // The finished job at (1, 0) is claimed first, then the popup is opened for (2, 0), so both
    // are present when the scene goes.
    view().SelectSlot(1, 0, true);
    view().SelectSlot(2, 0, false);
    Play("wait-shown Window/Confirm");
    preview().SetView(4, {50, 0});  // The view snaps back into its limits while it is taken apart.
    Scenes::Current().Unload(*ui().GetUiElement<WallScreen>()->GetObject().GetScene());
    Pass(0.5);
    // A change of the bricks after the unloading would reach any listener that the screen had left
    // behind.
    wall().AddBricks(1);
    EXPECT_FALSE(WallScreenView::Current());
    EXPECT_FALSE(Find("WallPreviewRig"));
    EXPECT_FALSE(ui().ContainsUiElement<WallPopupView>());
}

TEST_F(WallScreenTest, TheHomeScreenAndTheTabTellOfTheWall) {
    Play("wait 0.6\n expect ButtonsPanel/Wall/Badge\n expect-not \"Wall job/Button\"");
    wall().StartUpgrade(5, 1);
    // The badge on the tab goes away once there are no bricks to build with. It returns when the
    // job can be claimed, though there are still none.
    Give(Constants::BricksCurrencyId, 0);
    Play(R"(
        wait 0.6
        expect-not ButtonsPanel/Wall/Badge
        expect-text "Wall job" 0m 30s
    )");
    Pass(31, 0.1);
    Play(R"(
        expect ButtonsPanel/Wall/Badge
        expect-text "Wall job" Claim
        tap "Wall job/Button"
        wait-for Window/Claim
        expect-text Job/Duration Time left Ready
    )");
    // The button on the home screen only leads to the popup. The block is built by Claim in that
    // window.
    EXPECT_EQ(wall().State().Get(5, 1), 0);
    Play("wait 0.5\n tap Window/Claim\n expect-not \"Wall popup\"");
    EXPECT_EQ(wall().State().Get(5, 1), 1);
}

TEST_F(WallScreenTest, TheFeatureChoosesTheProfile) {
    for (const bool isOn : {false, true}) {
        WallFeatureData::Current().wallEnabled = isOn;
        // The feature is switched while the menu is open, so the home tab is left and entered
        // again to make it choose its profile anew.
        Play("tap ButtonsPanel/Inventory\n wait 0.2\n tap ButtonsPanel/Home\n wait 0.2");
        EXPECT_EQ(Find("Safe/Profile") == nullptr, isOn);
        EXPECT_EQ(Find("Safe/Power profile") != nullptr, isOn);
    }
}

// ---- the tutorial

TEST_F(WallScreenTest, TheTutorialPrefersEmptySlotsAndTheLeftSide) {
    OpenWall();
    // The two empty slots come first, from left to right, then the blocks that can be upgraded by
    // column and, within a column, by row.
    for (const glm::ivec2 expected : {glm::ivec2(1, 0), {5, 1}, {2, 0}, {2, 1}, {4, 0}}) {
        const auto slot = view().TryGetTutorialSlot();
        ASSERT_TRUE(slot);
        EXPECT_EQ(glm::ivec2(slot->column, slot->row), expected);
        // A slot with a running job is no longer offered, so each round moves on to the next
        // candidate.
        wall().StartUpgrade(slot->column, slot->row);
    }
    wall().CheatSetAll(WallBuildState::MaxState());
    EXPECT_FALSE(view().TryGetTutorialSlot());
}

TEST_F(WallScreenTest, TheTutorialsTargetLiftsTheWallAndTakesTheOnlyTap) {
    OpenWall();
    const Task<TutorScreen*> overlay = ui().ShowUiElement<TutorScreen>(UiLayers::Popups);
    overlay.GetResult()->SetBackGround(true);
    SceneObject& target = SceneObject::Instantiate(Content::Load<SceneObject>("screens/wall/tutorial_target"),
                                                   &overlay.GetResult()->GetObject());
    // The second round shows that a target which was switched off can lift the wall again.
    for (int round = 0; round < 2; ++round) {
        target.SetActive(true);
        Play("wait 0.1\n expect TutorialDim0\n expect-blocked WallSlot_2_0");
        // The wall's canvas must share the target's layer, or the dimming would cover the slot
        // that the tutorial points to.
        EXPECT_EQ(Canvas::FindAbove(*Find("WallPreview"))->GetSortingLayer(),
                  Canvas::FindAbove(target)->GetSortingLayer());
        EXPECT_LT(glm::distance(PixelsOf("Slot target").GetCenter(), PixelsOf("WallSlot_1_0").GetCenter()), 1);
        Play("wait-for \"Slot target\"\n tap \"Slot target\"\n expect \"Wall popup\"");
        view().CloseInspection();
        target.SetActive(false);
        Play("wait 0.1\n expect-not TutorialDim0");
    }
    ui().HideUiElement<TutorScreen>();
    Play("wait-for WallSlot_2_0");
}

// ---- the kit

TEST_F(WallScreenTest, TextsOfTimesAndReductions) {
    // Minutes are rounded up, so 3599 seconds read 60m, and the hour begins only at 3600. Negative
    // times read as zero.
    for (const auto& [seconds, text] : {std::pair(30, "30s"), {300, "5m"}, {3599, "60m"}, {3600, "1h"}, {-4, "0s"}})
        EXPECT_EQ(WallUiKit::BuildTimeText(seconds), text);
    // A started second counts as a whole one: 0.2 left still reads 0m 1s, and zero appears only
    // when the time is over.
    for (const auto& [seconds, text] : {std::pair(3600., "1h 0m"), {59., "0m 59s"}, {0.2, "0m 1s"}, {-3., "0m 0s"}})
        EXPECT_EQ(WallUiKit::TimeLeftText(WallUiKit::SecondsLeft(TimeSpan::FromSeconds(seconds).GetTicks())), text);

    Label& label = WallUiKit::Text(WallUiKit::Stretch(*Find("Home"), "Label"), "", 12);
    // The kit scales the given size by 2.5, so 12 becomes 30.
    EXPECT_EQ(label.GetFontSize(), 30);
    // At most two decimals are kept and trailing zeros are dropped: 33.333 becomes 33.33 and 40
    // stays 40.
    for (const auto& [percent, text] : {std::pair(33.333f, "-33.33% DMG"), {12.5f, "-12.5% DMG"}, {40.f, "-40% DMG"}}) {
        WallUiKit::SetReductionText(label, percent, false);
        EXPECT_EQ(label.GetText(), text);
    }
    // With true the value is shown as a gain, with a plus sign and without DMG.
    WallUiKit::SetReductionText(label, 7.25f, true);
    EXPECT_EQ(label.GetText(), "+7.25%");
}

TEST_F(WallScreenTest, DrawnSpritesAndShapes) {
    WallUiAssets& assets = *WallUiAssets::Instance();
    const Texture& button = *assets.PurpleRvButton().GetTexture();
    EXPECT_EQ(button.GetPixel(0, 0).a, 0);
    // This pixel and its left neighbour lie on two sides of a colour edge, so a shift of the
    // drawing by one pixel would show.
    EXPECT_EQ(button.GetPixel(133, 40), ColorBytes(18, 9, 34));
    EXPECT_EQ(button.GetPixel(132, 40), ColorBytes(195, 23, 239));
    const Texture& tile = *assets.PlacementTile().GetTexture();
    EXPECT_EQ(tile.GetPixel(92, 122).a, 255);
    EXPECT_EQ(tile.GetPixel(91, 122).a, 55);

    RectTransform& rect = WallUiKit::Rect(*Find("Home"), "Pill", {0, 0, 100, 40});
    const UiBatch& pill = rect.GetObject().AddComponent<WallBuildCostPill>().GetPicture();
    ASSERT_EQ(pill.GetVertices().size(), 29);
    // The rounding starts 12 before the right end, at 100 - 12 = 88. Vertices 1 and 14 mark that x
    // on the upper edge and, at y = -40, on the lower one.
    EXPECT_LT(glm::distance(pill.GetVertices()[1].position, vec2(88, 0)), 1e-3f);
    EXPECT_LT(glm::distance(pill.GetVertices()[14].position, vec2(88, -40)), 1e-3f);
}

}  // namespace
}  // namespace game
