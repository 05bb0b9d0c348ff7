// These tests play the rewards of a menu visit from its entry to its last case, against kills and fast taps.
#include "engine/content/content.h"
#include "game/core/ids/constants.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/progression/cases/cases_manager.h"
#include "game/progression/levels/progress_manager.h"
#include "game/screens/cases/new_open_case_screen.h"
#include "game/screens/cases/secondary_reward_screen.h"
#include "game/screens/roads/arena_road/roadmap_screen.h"
#include "game/screens/roads/arena_road/roudmap_reward_screen.h"
#include "game/screens/shell/popups/popups_controller.h"
#include "game/screens/shop/offers/offer_screens.h"
#include "game/services/scene_data/data_manager.h"
#include "game/shop/adverts/advertisement_manager.h"
#include "game/tasks/daily_offers_manager.h"
#include "game/tokens/tokens_manager.h"
#include "tests/game/screens/menu_test.h"

namespace game {
namespace {

// A new player has 500 coins and 20 gems. The first section gives 100 coins at 20 cups, a wooden case at 40, the rocket
// case at 60 and 5 gems at 80. Its end at 100 gives a rare case, 10 gems and a key.
struct MenuRewardsTest : MenuTest {
    ArenaManager& Arenas() { return Get<ArenaManager>(); }
    int AmountOf(int32_t item) { return Get<InventoriesManager>().GetItemAmount(item); }
    int CountToken(int32_t token) { return Get<TokensManager>().GetTokenAmount(token); }
    void Win(int cups) { Get<InventoriesManager>().AddItem(Constants::TrophiesCurrencyId, cups, {}); }
    // They are lost, because a victory would add a daily chest.
    void PlayThreeDuels() {
        for (int duel = 0; duel < 3; ++duel) Arenas().IncreasePlaysAmount(false);
    }
    bool IsAtRest() {
        const auto* director = Get<DataManager>().GetData<PopupsController>(PopupsController::DataID);
        return director && director->IsIdle();
    }

    // Cases then hold exactly the coins and gems that their entries name. This lasts until the next start.
    void FixCaseAmounts() { Content::Load<CasesConfig>("configs/cases").CurrencyDeviationMultiplier = 0; }
    void Enter() {
        Restart();
        FixCaseAmounts();
    }
    void Crash() {
        KillAndRestart();
        FixCaseAmounts();
    }

    // The weapon popup, the shotgun case, the rest of the first section and its three cases are due.
    void EnterWithTheFirstSectionWon() {
        Win(30);
        Arenas().TryGetArenaReward(30);
        Win(70);
        Enter();
    }
    // The popup with the road's first coins, the weapon popup and the shotgun case are due.
    void EnterWithoutHavingSeenTheRoad() {
        PlayThreeDuels();
        Win(25);
        Enter();
    }

    // Taps whatever leads on, as fast as a finger can, until the time is up or nothing more is shown.
    void Hurry(double seconds) {
        const double end = application->clock->GetUnscaledTime() + seconds;
        while (application->clock->GetUnscaledTime() < end && !IsAtRest()) {
            if (ui().ContainsUiElement<NewOpenCaseScreen>())
                Play("tap-at 270 480");
            else
                Play("tap-if-there Exit\n tap-if-there Collect\n tap-if-there Row/Open\n tap-if-there Close");
            application->Frame();
        }
    }

    // The coins and gems are those that the player has apart from the cases.
    void ExpectEachOnce(const std::set<std::string>& openedCases, int coins, int gems) {
        CasesManager& cases = Get<CasesManager>();
        int experience = 0;
        for (const char* name : {"ShotgunCase", "RocketCase", "WoodenCase", "IronCase"}) {
            const int32_t id = UID::Hash(name);
            EXPECT_EQ(*cases.CasesOpeningsCounts().Find(id), int(openedCases.count(name))) << name;
            if (!openedCases.contains(name)) continue;
            const CaseData& data = *cases.GetCaseData(id);
            coins += data.SoftCurrencyReward->Amount();
            gems += data.HardCurrencyReward->Amount();
            experience += data.ExpCurrencyReward->Amount();
        }
        EXPECT_TRUE(cases.CaseIdToObtainQueue().empty());
        EXPECT_EQ(AmountOf(Constants::SoftCurrencyId), coins);
        EXPECT_EQ(AmountOf(Constants::HardCurrencyId), gems);
        for (int level = 0; level < Get<ProgressManager>().CurrentLevel(); ++level) experience -= 45 + 20 * level;
        EXPECT_EQ(AmountOf(Constants::ExpItemId), experience);
        EXPECT_EQ(CountToken(Constants::GetShotgunTokenId), int(openedCases.count("ShotgunCase")));
        EXPECT_EQ(CountToken(Constants::GetRocketTokenId), int(openedCases.count("RocketCase")));
        EXPECT_EQ(CountToken(UID::Hash("OpenIronCase")), int(openedCases.count("IronCase")));
        EXPECT_FALSE(ui().LockedByPopupQueue);
    }
    void ExpectTheFirstSectionPaidOnce() {
        ExpectEachOnce({"ShotgunCase", "RocketCase", "WoodenCase", "IronCase"}, 600, 35);
        EXPECT_EQ(Arenas().LastTrophy(), 100);
        EXPECT_EQ(Arenas().SelectedLeagueIndex(), 1);
        EXPECT_EQ(AmountOf(Constants::SilverKey), 1);
        EXPECT_EQ(CountToken(Constants::ClaimArenaRewardTokenId), 1);
    }
};

TEST_F(MenuRewardsTest, FastTapsWithSlowLoadsLoseNothing) {
    EnterWithTheFirstSectionWon();
    application->content->framesForEachLoad = 4;
    Hurry(120);
    ASSERT_TRUE(IsAtRest());
    ExpectTheFirstSectionPaidOnce();
    Play("wait-for Safe/Play 1");
}

// The exit can be pressed in the frames in which the road is built, before it locks.
TEST_F(MenuRewardsTest, FastTapsAllThroughTheArenaRoadPayItOnce) {
    Win(45);
    Play("hammer Safe/Arena 5");
    for (int tap = 0; tap < 300; ++tap) Play("tap-if-there Safe/Arena\n tap-if-there Exit");
    Play("wait 3\n tap-through\n tap-if-there Exit\n wait-for Safe/Play 1");
    EXPECT_EQ(Arenas().LastTrophy(), 45);
    EXPECT_EQ(*Get<CasesManager>().CasesOpeningsCounts().Find(UID::Hash("WoodenCase")), 1);
    EXPECT_NEAR(AmountOf(Constants::SoftCurrencyId), 640, 10);
    EXPECT_FALSE(ui().ContainsUiElement<RoadmapScreen>());
}

// The experience of the case still flies when the player has closed the popup, and the road waits for it.
TEST_F(MenuRewardsTest, NoDuelBeginsBetweenAPopupAndTheRoad) {
    Get<TokensManager>().RegisterToken(Constants::GetShotgunTokenId);
    Get<CasesManager>().AddCaseToQueue(UID::Hash("WoodenCase"));
    Win(25);
    Enter();
    Play(R"(
        repeat
            tap-at 270 480
        until-pressable Window/Close 60
        tap Window/Close
        repeat
            expect-blocked Safe/Play
            wait 0.05
        until Exit 10)");
}

TEST_F(MenuRewardsTest, NoDuelBeginsBetweenTheCupsAndAnOffer) {
    Enter();
    Get<AdvertisementManager>().NoAdsPopupShow = true;
    Arenas().PreviousCupsRewardData.Reward = 10;
    Play(R"(
        wait-shown Safe/Play
        wait-gone LoadingScreen
        repeat
            expect-blocked Safe/Play
            wait 0.05
        until NoAdsPurchaseScreen 10)");
}

TEST_F(MenuRewardsTest, ComingBackToTheGameDoesNotDoubleAQueuedWeaponCase) {
    Win(30);
    Arenas().TryGetArenaReward(30);
    Get<CasesManager>().AddCaseToQueue(UID::Hash("ShotgunCase"));
    Enter();
    Play("wait-shown Safe/Play\n wait-gone LoadingScreen\n wait 0.2\n pause\n resume\n tap-through");
    ExpectEachOnce({"ShotgunCase"}, 600, 20);
}

TEST_F(MenuRewardsTest, ComingBackToTheGameOpensNoRoadBehindTheWeaponCase) {
    Win(30);
    Arenas().TryGetArenaReward(30);
    Win(70);
    Get<CasesManager>().AddCaseToQueue(UID::Hash("WoodenCase"));
    Enter();
    Play(R"(
        wait-for WeaponCases/Window/Close
        pause
        resume
        wait-shown OpenCase
        repeat
            tap-at 270 480
        until-pressable WeaponCases/Window/Close 30
        wait 4)");
    EXPECT_FALSE(ui().ContainsUiElement<RoadmapScreen>());
    Play("tap WeaponCases/Window/Close\n repeat\n tap-at 270 480\n until Exit 30");
}

TEST_F(MenuRewardsTest, ThreeDuelsWithTooFewCupsBringNoEmptyPopup) {
    PlayThreeDuels();
    Win(15);
    Enter();
    Play("wait-for-menu\n wait 1\n expect-not Collect\n wait-for Safe/Play 1");
    ExpectEachOnce({}, 500, 20);
}

// The new arena begins the first league, whose reminders are written at once, together with all that is queued.
TEST_F(MenuRewardsTest, AKillRightAfterAnArenaIsReachedLeavesItsRewardToThePlayer) {
    Win(100);
    Get<DailyOffersManager>().AnimationsBlockedByClaiming = true;  // No case opens, which would save the reward, too.
    Arenas().TryGetArenaReward(100);
    Crash();
    Play("tap-through");
    EXPECT_EQ(Arenas().SelectedLeagueIndex(), 1);
    EXPECT_EQ(AmountOf(Constants::SilverKey), 1);
    EXPECT_EQ(CountToken(Constants::ClaimArenaRewardTokenId), 1);
}

// The parameter is the number of seconds from the start of the game to the kill.
struct KilledOnTheRoadTest : MenuRewardsTest, testing::WithParamInterface<double> {};

TEST_P(KilledOnTheRoadTest, EveryRewardArrivesOnce) {
    EnterWithTheFirstSectionWon();
    Hurry(GetParam());
    Crash();
    Play("tap-through");
    ExpectTheFirstSectionPaidOnce();
}
// The kills fall into the popup, the pause behind it, the shotgun case, the fly-in, the marker's run, the grant, each of
// the road's cases, and the way out.
INSTANTIATE_TEST_SUITE_P(Seconds, KilledOnTheRoadTest,
                         testing::Values(1.0, 2.5, 3.5, 11.0, 13.0, 14.0, 14.5, 21.5, 26.5, 34.0, 120.0));

// An advert that follows a duel ends before the menu is there, or above it.
struct OfferBesideARewardTest : MenuRewardsTest, testing::WithParamInterface<bool> {
    void ExpectTheOfferBehind(const Type& reward) {
        if (GetParam()) Get<AdvertisementManager>().NoAdsPopupShow = true;
        while (!ui().ContainsUiElement(reward)) application->Frame();
        if (!GetParam()) Get<AdvertisementManager>().OnNoAdsCounterSatisfy.Raise();
        Pass(2);
        EXPECT_FALSE(ui().ContainsUiElement<NoAdsPurchaseScreen>());
        ui().HideUiElement(reward);
        Play("repeat\n tap-if-there Row/Open\n tap-at 270 480\n until NoAdsPurchaseScreen 30");
    }
};

TEST_P(OfferBesideARewardTest, WaitsUntilTheWeaponCaseIsTaken) {
    Win(30);
    Arenas().TryGetArenaReward(30);
    Enter();
    ExpectTheOfferBehind(TypeOf<SecondaryRewardScreen>());
}

TEST_P(OfferBesideARewardTest, WaitsUntilTheRoadsRewardIsTaken) {
    EnterWithoutHavingSeenTheRoad();
    ExpectTheOfferBehind(TypeOf<RoudmapRewardScreen>());
}
INSTANTIATE_TEST_SUITE_P(AdvertIsOverBefore, OfferBesideARewardTest, testing::Bool());

struct KilledInTheRewardPopupTest : KilledOnTheRoadTest {};

TEST_P(KilledInTheRewardPopupTest, EveryRewardArrivesOnce) {
    EnterWithoutHavingSeenTheRoad();
    Hurry(GetParam());
    Crash();
    Play("tap-through");
    ExpectEachOnce({"ShotgunCase"}, 600, 20);
}
INSTANTIATE_TEST_SUITE_P(Seconds, KilledInTheRewardPopupTest, testing::Values(0.5, 2.0, 2.5, 4.0));

}  // namespace
}  // namespace game
