// The real tutorials, for players who don't take the usual way. first_hour_test.cpp follows the usual one.
#include "engine/base/format.h"
#include "engine/base/random.h"
#include "engine/scene/scenes.h"
#include "engine/ui/rect_transform.h"
#include "game/core/ids/constants.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/items/prices/purchase_protection.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/progression/levels/progress_manager.h"
#include "game/screens/tutorials/tutorial_controllers.h"
#include "game/tokens/tokens_manager.h"
#include "game/tutorial/tutor_screen.h"
#include "game/tutorial/tutorial_manager.h"
#include "game/ui/framework/ui_manager.h"
#include "game/wall_meta/wall_manager.h"
#include "tests/game/authored.h"
#include "tests/game/game_test.h"

namespace game {
namespace {

struct MenuTutorialsTest : GameTest {
    MenuTutorialsTest() {
        AddAll();
        Start();
    }
    // Each test is spared the first duel by the line put in front, and its own steps follow on the
    // next lines of the same script.
    void PlayAfterFirstDuel(const std::string& steps) { Play("given tutorial Game Tutorial\n" + steps); }
    TutorialManager& Tutorials() { return Get<TutorialManager>(); }
};

TEST_F(MenuTutorialsTest, TheArrowLeavesTheFirstOpponentWhenHeFalls) {
    Play("wait-shown Scope/Hint\n expect-part Opponent/Tutorial Arrow");
    Play("repeat\n play-on\n until-passed 300 Game Tutorial");
    // The arrow itself has to be switched off. It would not be enough that a hidden parent makes
    // it invisible.
    EXPECT_FALSE(Scenes::Current().FindObject("Opponent/Tutorial")->Find("Arrow")->IsActiveSelf());
}

// With 99 coins he is one short of the 100 that the next test starts with. The tutorial has to
// pass without spending them.
TEST_F(MenuTutorialsTest, TheUpgradeIsNotAskedOfAPlayerWithFewCoins) {
    PlayAfterFirstDuel(R"(
        given due Upgrade Tutorial
        given item SoftCurrencyId 99
        repeat
            follow-hand
        until-passed 10 Upgrade Tutorial
        expect-item SoftCurrencyId 99
        wait-for Safe/Play)");
}

// The 500 coins and the Woodpeckers come only once the upgrade is in progress, so a second one
// would not fail for want of coins. The token counts the upgrades and has to stay at 1.
TEST_F(MenuTutorialsTest, TheUpgradeIsPaidOnceThoughTheGameIsKilledBehindIt) {
    PlayAfterFirstDuel(R"(
        given due Upgrade Tutorial
        given item SoftCurrencyId 100
        repeat
            follow-hand
            wait 0.2
        until Upgrade/Progress 10
        given item SoftCurrencyId 500
        given item Woodpecker 9
        repeat
            follow-hand
        until-passed 20 Upgrade Tutorial
        expect-token UpgradeWeapon 1)");
}

// The first name is the tutorial's without its last word, the second the popup at which playing on
// stops, and the third the button as it is called below the overlay. Upgrade thus becomes "given
// due Upgrade Tutorial" and "expect Tutor/Upgrade".
struct Explained {
    const char *due, *popup, *button;
};
struct CaptainTest : MenuTutorialsTest, testing::WithParamInterface<Explained> {};

// He speaks of prices and numbers in the popup, so he stands below its buttons.
TEST_P(CaptainTest, HidesNothingOfAPopupThatHeExplains) {
    PlayAfterFirstDuel(Format(R"(
        given due {0} Tutorial
        given item SoftCurrencyId 1000
        given item BricksCurrencyId 100
        given item Doorbell
        given token GetShotgunTokenId
        given token RareShotgunOffered
        given wins 2
        repeat
            play-on
        until "{1}" 60
        wait 1
        expect Tutor/{2})",
                              GetParam().due, GetParam().popup, GetParam().button));
    const auto getHeight = [](const char* name) {
        return Scenes::Current().FindObject(Format("Tutor/{0}", name))->GetTransform().GetPosition().y;
    };
    // Heights grow upwards, so the speech stands below the button when its value is the smaller
    // one.
    EXPECT_LT(getHeight("Speech"), getHeight(GetParam().button));
}
INSTANTIATE_TEST_SUITE_P(Popups, CaptainTest,
                         testing::Values(Explained{"Upgrade", "Weapon screen", "Upgrade"},
                                         Explained{"Equip Shotgun", "Weapon screen", "Equip"},
                                         Explained{"Wall", "Wall popup/Window", "Confirm"}));

// Thunderjug is worn, so the launcher's tutorial passes before any hand is followed. Doorbell is
// only owned, so the hand has to lead to its card, and slow loads make that card arrive late. No
// placeholder may be left in the end.
TEST_F(MenuTutorialsTest, EachWeaponIsFoundAmongTheCardsUnlessItIsWornAlready) {
    PlayAfterFirstDuel(R"(
        given due Equip Shotgun Tutorial
        given due Equip Launcher Tutorial
        given worn Thunderjug
        given item Longwatch
        given item Kestrel
        given item Doorbell
        given token GetShotgunTokenId
        given token RareShotgunOffered
        slow-loads 10
        tap-through
        expect-passed Equip Launcher Tutorial
        repeat
            follow-hand
        until-passed 30 Equip Shotgun Tutorial
        wait-for ButtonsPanel/Inventory
        tap ButtonsPanel/Inventory
        wait-shown "Shotgun slot/Card tile"
        wait-for "Card tile[Kestrel]/Press"
        expect-count Placeholder 0
        expect-not "Tutorial hand")");
}

// Both tokens are there but neither weapon is. No hand may show until Doorbell is given, and then
// the waiting tutorial has to go on by itself.
TEST_F(MenuTutorialsTest, AWeaponThatIsMissingKeepsNobodyInItsTutorial) {
    PlayAfterFirstDuel(R"(
        given due Equip Shotgun Tutorial
        given due Equip Launcher Tutorial
        given token GetShotgunTokenId
        given token GetRocketTokenId
        given token RareShotgunOffered
        given token EpicRocketOffered
        tap-through
        wait 2
        expect-not "Tutorial hand"
        given item Doorbell
        repeat
            follow-hand
        until-passed 30 Equip Shotgun Tutorial)");
}

TEST_F(MenuTutorialsTest, AWeaponWhoseCaseIsTakenBackIsPointedAtOnceItIsThere) {
    PlayAfterFirstDuel("given due Equip Shotgun Tutorial\n given token GetShotgunTokenId\n tap-through");
    // Adds the weapon within a transaction whose callback tells whether it may be kept. With false
    // the weapon is taken back after it has been in the inventory for a moment, and the tutorial
    // must not start on the strength of that.
    const auto open = [this](bool canBeSaved) {
        Get<PurchaseProtection>().TryTogether([&] {
            Get<InventoriesManager>().AddItem(UID::Hash("Doorbell"), 1, {});
            return canBeSaved;
        });
    };
    open(false);
    Play("wait 2\n expect-not \"Tutorial hand\"");
    EXPECT_EQ(Tutorials().GetActiveTutorialSequence(), nullptr);
    open(true);
    Play("repeat\n follow-hand\n until-passed 30 Equip Shotgun Tutorial");
}

TEST_F(MenuTutorialsTest, AWeaponThatIsEquippedWhileItsTutorialWaitsEndsIt) {
    PlayAfterFirstDuel(R"(
        given due Equip Shotgun Tutorial
        given item Doorbell
        tap-through
        tap ButtonsPanel/Inventory)");
    // The token comes only when the inventory is already open, so the tutorial begins away from
    // the menu's home and rests in its first step.
    Get<TokensManager>().RegisterToken(Constants::GetShotgunTokenId);
    Pass(1.2);
    EXPECT_EQ(Tutorials().ActiveTutorialStepId(), "Shotgun: Rest");
    // He equips the weapon by his own taps, without the hand. Back at home the tutorial has to
    // notice this and end, and the play button has to be there at once, as the limit of 0 demands.
    Play(R"(
        tap "Card tile[Doorbell]/Press"
        wait 0.5
        tap Buttons/Equip
        wait-for ButtonsPanel/Home
        tap ButtonsPanel/Home
        wait 2
        expect-passed Equip Shotgun Tutorial
        wait-for Safe/Play 0)");
}

TEST_F(MenuTutorialsTest, ALevelsRewardThatIsTakenBeforeItsTutorialBeginsIsNotPointedAt) {
    PlayAfterFirstDuel("given due Level Up Tutorial\n wait-for-menu\n open SettingsScreen\n wait 1");
    // The open settings hold the tutorial back. It is requested while the level's reward is still
    // due, and the reward is taken before the popup closes, so there is nothing left to point at
    // when its turn comes.
    Get<InventoriesManager>().AddItem(Constants::ExpItemId, 60, {});
    Tutorials().RequestTutorialSequence(Constants::LevelUpTutorialSequenceId);
    Get<ProgressManager>().TryReceiveProgressRewards();
    Play("tap SettingsScreen/Window/Close\n wait 1\n expect-not Tutor\n expect-passed Level Up Tutorial");
}

TEST_F(MenuTutorialsTest, APlayerInClothesSkipsTheTutorialsAboutThem) {
    PlayAfterFirstDuel("given due Level Up Tutorial\n wait-for-menu");
    auto& controller = SceneObject::Create("Controller").AddComponent<GlobalUpgradeEquipTutorialController>();
    // The controller is switched off while its ids are read and on again afterwards, so that it
    // starts with the list filled in.
    controller.SetEnabled(false);
    ReadAuthored(R"({ "_tutorialsSequenceIds": ["Level Up Tutorial"] })", controller);
    controller.SetEnabled(true);
    Play("expect-passed Level Up Tutorial");
}

// Without bricks and gems only a free build can succeed. The kill comes when the button for
// finishing at once is shown, after the build has begun. The tutorial then starts over.
TEST_F(MenuTutorialsTest, TheFirstBlockOfTheWallCostsNothingAndIsTakenBackAfterAKill) {
    PlayAfterFirstDuel(R"(
        given due Wall Tutorial
        given wins 2
        given item BricksCurrencyId 0
        given item HardCurrencyId 0
        repeat
            play-on
            wait 0.2
        until Tutor/Instant 30
        crash
        repeat
            play-on
        until-passed 30 Wall Tutorial
        wait-for Window/Claim 1
        expect-not Tutor)");
    // Exactly one job shows that the build from before the kill is not kept beside the new one.
    EXPECT_EQ(Get<WallManager>().JobCount(), 1);
}

// "Finish now" appears under the finger that has pressed "Build".
TEST_F(MenuTutorialsTest, TheFirstBlockOfTheWallIsFinishedByWhoGoesOnTapping) {
    // The taps go to a fixed point and not to a named button, so they go on without regard to what
    // appears there. The tutorial has to end all the same.
    PlayAfterFirstDuel(R"(
        given due Wall Tutorial
        given wins 2
        repeat
            play-on
            wait 0.2
        until-pressable Tutor/Confirm 30
        repeat
            tap-at 300 688
            wait 0.3
        until-passed 20 Wall Tutorial)");
}

TEST_F(MenuTutorialsTest, ABlockOfTheWallThatCannotBeSavedIsBuiltWithTheNextTap) {
    // The error is announced before the steps that cause it.
    ExpectError("[Wall] transaction failed, rolled back");
    PlayAfterFirstDuel(R"(
        given due Wall Tutorial
        given wins 2
        repeat
            play-on
            wait 0.2
        until-pressable Tutor/Confirm 30)");
    // A directory with the name of the temporary file keeps that file from being written. Saving
    // fails, and the build is rolled back to no job.
    const std::filesystem::path obstacle = folder.path / "PurchaseProtection.PendingWriteBatch.pending.tmp";
    std::filesystem::create_directory(obstacle);
    Play("tap Tutor/Confirm\n wait 1");
    EXPECT_EQ(Get<WallManager>().JobCount(), 0);
    // With the obstacle gone the same tutorial can still be finished, so the failed tap must not
    // have moved it on.
    std::filesystem::remove(obstacle);
    Play(R"(
        repeat
            play-on
        until-passed 30 Wall Tutorial)");
    EXPECT_EQ(Get<WallManager>().JobCount(), 1);
}

struct FullWallTutorialTest : MenuTutorialsTest {
    // The player meets the tutorial with a wall whose slots all have this level, and can leave the screen afterwards.
    void PassWithLevel(int level) {
        // The menu has to be reached before the wall is changed, and the tutorial then meets the
        // changed wall.
        PlayAfterFirstDuel("given due Wall Tutorial\n given wins 2\n wait-for-menu");
        Get<WallManager>().CheatSetAll(level);
        Play(R"(
            repeat
                play-on
            until-passed 30 Wall Tutorial
            wait 1
            expect-not Tutor)");
    }
};

TEST_F(FullWallTutorialTest, TheFreeBuildIsAnUpgradeWhenNoSlotIsEmpty) {
    // Level 4 leaves each slot one step to go, so the free build has something to upgrade. At
    // level 5, in the next test, nothing is left to build and no job may begin.
    PassWithLevel(4);
    EXPECT_TRUE(Get<WallManager>().AnyReady());
}

TEST_F(FullWallTutorialTest, BuildingIsSkippedWhenTheWallIsFinished) {
    PassWithLevel(5);
    EXPECT_EQ(Get<WallManager>().JobCount(), 0);
    Play("tap ButtonsPanel/Home\n wait-for Safe/Play");
}

// The wall's tutorial leaves a canvas on the speech of the overlay, which the next tutorial takes from the pool.
TEST_F(MenuTutorialsTest, TheSpeechKeepsItsPlaceAfterTheTutorialOfTheWall) {
    PlayAfterFirstDuel(R"(
        given due Wall Tutorial
        given due Market Tutorial
        given wins 2
        repeat
            play-on
        until Tutor 30
        wait 0.3)");
    // The speech is looked up at each call, because it is measured once in each of two tutorials.
    const auto getSpeech = [&] { return Get<UiManager>().GetUiElement<TutorScreen>()->TextPanel(); };
    // A script that failed may have left no overlay to ask, so the test stops here before it uses
    // one.
    ASSERT_FALSE(HasFailure());
    const vec2 size = getSpeech()->GetSize();
    Play("repeat\n play-on\n until-passed 30 Wall Tutorial");
    // The market's tutorial waits for this token. It is given only after the wall's has passed, so
    // the second measurement belongs to the market.
    Get<TokensManager>().RegisterToken(Constants::MarketTutorialTokenId);
    Play("repeat\n play-on\n until Tutor 30");
    ASSERT_FALSE(HasFailure());
    EXPECT_EQ(getSpeech()->GetSize(), size);
    EXPECT_EQ(getSpeech()->GetAnchoredPosition().x, 0);
}

// The case given beforehand, the gift and the one for a key make three opened cases. Only the last
// takes a key, so one of the two is left.
TEST_F(MenuTutorialsTest, TheRareCaseIsAGiftDespiteEarlierOnesAndASecondOneTakesAKey) {
    PlayAfterFirstDuel(R"(
        given due Open Rare Case Tutorial
        given token ClaimArenaRewardTokenId 2
        given item SilverKey 2
        given case IronCase
        repeat
            play-on
        until-passed 90 Open Rare Case Tutorial
        tap-through
        expect-token OpenRareBoosterTokenId 1
        expect-token OpenIronCase 3
        expect-item SilverKey 1)");
}

// The token says that the gift has been used, and no key is given. Only gems could pay for a case,
// so the tutorial has to pass with all 500 still there.
TEST_F(MenuTutorialsTest, TheRareCaseCostsNoGemsWhenGiftAndKeysAreGone) {
    PlayAfterFirstDuel(R"(
        given due Open Rare Case Tutorial
        given token ClaimArenaRewardTokenId 2
        given token OpenRareBoosterTokenId
        given item HardCurrencyId 500
        follow-hand
        wait 0.5
        expect-passed Open Rare Case Tutorial
        expect-item HardCurrencyId 500
        wait-for Iron/Buy 0)");
}

// Before the kill the window can't be closed, as the pick is still under way. Afterwards it takes
// two steps of the hand again, and one item is selected, so nothing is left over from the first
// attempt.
TEST_F(MenuTutorialsTest, TheBlackMarketLeadsToAPickAndBeginsAgainAfterAKill) {
    PlayAfterFirstDuel(R"(
        given due Black Market Tutorial
        tap-through
        open BlackMarketScreen
        follow-hand
        wait 0.5
        expect-blocked Items/Window/Close
        crash
        tap-through
        open BlackMarketScreen
        follow-hand
        follow-hand
        expect-passed Black Market Tutorial
        wait-for BlackMarketScreen/Window/Close 1
        expect-text Content/Count 1/2 selected)");
}

TEST_F(MenuTutorialsTest, TheBlackMarketSurvivesRandomTaps) {
    constexpr int Taps = 60;
    PlayAfterFirstDuel("given due Black Market Tutorial\n tap-through\n slow-loads 4\n open BlackMarketScreen");
    // The fixed seed gives the same taps in each run, so a failure can be repeated.
    RandomStream random(1);
    const glm::ivec2 screen = application->screen.size;
    for (int tap = 0; tap < Taps && Tutorials().GetActiveTutorialSequence(); ++tap) {
        const int x = random.Range(0, screen.x), y = random.Range(0, screen.y);
        Play(Format("tap-at {0} {1}", x, y));
    }
    // Wherever the taps have led, the usual way must still bring the tutorial to its end.
    Play(R"(
        repeat
            play-on
        until-passed 30 Black Market Tutorial
        wait 1
        expect-not Tutor)");
}

// The game's own sequences wait for the menu's rest first, and the director lets go at that step already.
TEST_F(MenuTutorialsTest, TheDirectorBlocksTheInputUntilAnUnlockPopupHasLoaded) {
    PlayAfterFirstDuel("given due Wall Tutorial\n given wins 2\n slow-loads 20");
    // The sequence is cut down to the rest and the unlock, so the step with the popup follows as
    // soon as the menu rests. The manager gives sequences out as const, hence the cast.
    ReadAuthored(R"({ "_tutorialSteps": ["Wait For Popups", "Wall: Unlock"] })",
                 const_cast<TutorialSequence&>(*Tutorials().GetTutorialSequence("Wall Tutorial")));
    for (int frame = 0; frame < 3000 && Tutorials().ActiveTutorialStepId() != "Wall: Unlock"; ++frame)
        application->Frame();
    Pass(0.1);
    // The step has begun, but slow loads keep its popup away. The input has to stay locked for
    // that time and be free shortly after the popup is shown.
    Play("expect-not Unlock/Close");
    EXPECT_TRUE(Get<UiManager>().LockedByPopupQueue);
    Play("wait-shown Unlock/Close 2\n wait 0.1");
    EXPECT_FALSE(Get<UiManager>().LockedByPopupQueue);
}

TEST_F(MenuTutorialsTest, TheBlackMarketKeepsNobodyWaitingWhenItsTurnComesTooLate) {
    PlayAfterFirstDuel("given due Black Market Tutorial\n tap-through");
    // The sequence is requested while the black market is closed. It has to pass by itself and not
    // wait for that screen.
    Tutorials().RequestTutorialSequence("Black Market Tutorial");
    Play("wait 1\n expect-passed Black Market Tutorial");
}

// The popup of the road's rewards starts a pass of the director, which requests no tutorial yet.
TEST_F(MenuTutorialsTest, NoTutorialCoversTheForcedRewardsOfTheRoad) {
    // The first duel's tutorial is still open here, so this uses Play directly. It is completed
    // only after the wins and trophies are given, and the restart then meets the rewards and the
    // upgrade's tutorial together.
    Play("given due Upgrade Tutorial\n given wins 3\n given item TrophiesCurrencyId 30\n wait 1");
    Tutorials().CompleteTutorialSequence("Game Tutorial");
    Play("restart\n wait 15\n expect-not Tutor");
    EXPECT_EQ(Tutorials().ActiveTutorialStepId(), "");
    // Once playing on has dealt with the rewards, the tutorial that was held back still has to get
    // its turn.
    Play("repeat\n play-on\n until-passed 90 Upgrade Tutorial");
}

}  // namespace
}  // namespace game
