/*
 * Plays the real menu and checks which popups come up, in which order, and when the player can tap
 * again. A test first makes something due through the controller, the cases or the arenas, then
 * starts a pass with WaitAndShowPopup, an event or a new visit to the menu, and lets frames run
 * before it looks. The lock that a pass holds is read from ui(), apart from the popups themselves,
 * so a pass that ends without giving it back is noticed. For cases, the count of openings is held
 * against the length of the queue, which tells a case that was given from one still owed.
 */
#include "game/screens/shell/popups/popups_controller.h"

#include <gmock/gmock.h>

#include "engine/content/content.h"
#include "engine/scene/scene_object.h"
#include "game/core/attributes/tags.h"
#include "game/core/ids/constants.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/progression/cases/cases_manager.h"
#include "game/screens/cases/new_open_case_screen.h"
#include "game/screens/shell/main_menu_screen.h"
#include "game/screens/shell/settings_screen.h"
#include "game/screens/shop/offers/offer_buttons.h"
#include "game/screens/shop/offers/offer_containers.h"
#include "game/screens/shop/offers/offer_screens.h"
#include "game/services/scene_data/data_manager.h"
#include "game/shop/adverts/advertisement_manager.h"
#include "game/tokens/token_attributes.h"
#include "game/tokens/tokens_manager.h"
#include "game/ui/loading/loading_manager.h"
#include "playtest/script/elements.h"
#include "tests/game/screens/menu_test.h"

namespace game {
namespace {

using testing::HasSubstr;

struct PopupsTest : MenuTest {
    static constexpr int32_t IronCase = UID::Hash("IronCase");

    PopupsController& director() { return *Get<DataManager>().GetData<PopupsController>(PopupsController::DataID); }
    bool IsBlocked() { return ui().LockedByPopupQueue; }
    // Find is dereferenced unchecked, so the case needs an entry in the counts even before its
    // first opening, when 0 is expected.
    int32_t CountOpenings(int32_t caseId) { return *Get<CasesManager>().CasesOpeningsCounts().Find(caseId); }

    // Enters the menu anew, closes all that it shows, and returns the offers among it.
    std::vector<std::string_view> VisitMenu() {
        std::vector<std::string_view> offers;
        // Subscribed before the load starts and held until the return, so offers that come up at
        // any moment of the visit are noted in their order.
        const auto onShown = ui().OnScreenShowed.Subscribe([&](AbstractScreen* screen) {
            if (Is<OfferScreen>(screen) || Is<QuickBoostOfferScreen>(screen)) offers.push_back(screen->GetType().name);
        });
        LoadingManager& loading = Get<LoadingManager>();
        loading.Load(loading.MetaLoadingData(), 1.5f).Forget();
        Play("wait 1\n tap-through");
        return offers;
    }

    // Enters the menu anew, and returns the seconds from the end of the loading screen until input is free.
    double MeasureBlockedSeconds() {
        LoadingManager& loading = Get<LoadingManager>();
        loading.Load(loading.MetaLoadingData(), 0).Forget();
        // The short wait lets the loading screen come up first; otherwise wait-gone could be met
        // before it was there.
        Play("wait 0.1\n wait-gone LoadingScreen");
        const double start = application->clock->GetTime();
        while (IsBlocked()) application->Frame();
        // Precise to one frame, as the loop looks at the lock again after each Frame.
        return application->clock->GetTime() - start;
    }
};

TEST_F(PopupsTest, FreesTheInputSoonWhenNothingIsDue) {
    EXPECT_LE(MeasureBlockedSeconds(), 1.3);
    EXPECT_TRUE(director().IsCupsClaimed());
    EXPECT_TRUE(director().CanShowTutorial());

    // Cups to show make the pass hold the input longer. The lower bound proves that they took
    // their time, the upper one that no other wait was added to it.
    Get<ArenaManager>().PreviousCupsRewardData = {15};
    const double afterAWin = MeasureBlockedSeconds();
    EXPECT_GT(afterAWin, 3);
    EXPECT_LE(afterAWin, 3.3);
}

TEST_F(PopupsTest, ShowsPopupsOneAtATimeByTheirPriority) {
    // The settings are queued first and yet must come second, so it is the priority that decides
    // and not the order of arrival.
    director().AddToQueue(TypeOf<SettingsScreen>());
    director().YouAreLoser();
    director().WaitAndShowPopup();
    Pass(1);
    EXPECT_TRUE(ui().ContainsUiElement<YouLostScreen>());
    EXPECT_FALSE(ui().ContainsUiElement<SettingsScreen>());
    // A pass gives the lock back while its popup is open, or the player could not close it.
    EXPECT_FALSE(IsBlocked());

    // Hiding the first popup is enough to bring the next; no second WaitAndShowPopup is called.
    // The last tap proves that the menu below can be reached again.
    ui().HideUiElement<YouLostScreen>();
    Pass(1);
    Play("tap SettingsScreen/Window/Close\n wait 1\n tap Safe/Settings");
}

TEST_F(PopupsTest, OffersNoAdvertsWhenAskedAndEachWeaponOnce) {
    Get<TokensManager>().RegisterToken(Constants::GetShotgunTokenId);
    Get<TokensManager>().RegisterToken(Constants::GetRocketTokenId);
    Get<AdvertisementManager>().NoAdsPopupShow = true;
    Get<AdvertisementManager>().OnNoAdsCounterSatisfy.Raise();
    Pass(1);
    EXPECT_TRUE(ui().ContainsUiElement<NoAdsPurchaseScreen>());
    Play("tap-through");
    EXPECT_FALSE(Get<AdvertisementManager>().NoAdsPopupShow);

    // One offer screen for each of the two tokens registered above. The second visit brings none,
    // as a weapon is not offered twice.
    EXPECT_THAT(VisitMenu(), testing::ElementsAre("OfferScreen", "OfferScreen"));
    EXPECT_THAT(VisitMenu(), testing::IsEmpty());
}

TEST_F(PopupsTest, MakesEveryWeaponOfferWhichThenHasAButtonAndACard) {
    TokensManager& tokens = Get<TokensManager>();
    for (const int32_t token : {Constants::GetShotgunTokenId, Constants::GetRocketTokenId}) tokens.RegisterToken(token);
    for (int arena = 1; arena < 3; ++arena) Get<ArenaManager>().ForceUnlockArena();
    VisitMenu();
    std::vector<std::string> offers;
    // The expected offers are read from the config, so a new offer with this attribute joins the
    // test by itself. It must then become due with the two tokens and two unlocked arenas above,
    // or the token check fails.
    for (const auto& offer : Content::Load<OffersConfig>("configs/offers").Datas()) {
        const auto* made = offer->GetAttribute<StaticsTag, CompleteTokenIdAttribute>();
        if (!made) continue;
        offers.push_back(offer->Id().Name());
        EXPECT_EQ(tokens.GetTokenAmount(made->TokenId()), 1) << offers.back();
    }

    const auto getOffers = [](const SceneObject& parent) {
        std::vector<std::string> names;
        for (const auto* card : parent.GetComponentsInChildren<SimpleOfferContainer>())
            names.push_back(card->LastData().As<OfferData>()->Id().Name());
        return names;
    };
    std::vector<std::string> onButtons;
    for (const auto* button :
         playtest::FindActive("Safe/Offers").at(0)->GetComponentsInChildren<OfferButtonController>()) {
        const std::string name = "Offers/" + button->GetObject().GetName();
        Play("wait-for " + name + "\n tap " + name + "\n wait-for OfferScreen/Window/Close");
        onButtons.push_back(getOffers(ui().GetUiElement<OfferScreen>()->GetObject()).at(0));
        // Waits until the screen is gone, because GetUiElement in the next round could otherwise
        // still find the offer of the button before.
        Play("tap OfferScreen/Window/Close\n wait-gone OfferScreen");
    }
    EXPECT_THAT(onButtons, testing::UnorderedElementsAreArray(offers));
    // A day later the shop must still hold a card for each of these offers, and no others in its
    // Timed part.
    Play("calendar 1 day\n tap ButtonsPanel/Shop\n wait 0.2");
    EXPECT_THAT(getOffers(*playtest::FindActive("Timed").at(0)), testing::UnorderedElementsAreArray(offers));
}

TEST_F(PopupsTest, ALossOffersABoostAgainOnlyWhenItsTimeIsOver) {
    ArenaManager& arenas = Get<ArenaManager>();
    arenas.ForceUnlockArena();
    VisitMenu();
    const auto lose = [&] {
        arenas.IncreasePlaysAmount(true);  // A second loss in a row would bring a popup of its own.
        arenas.IncreasePlaysAmount(false);
        return VisitMenu();
    };
    EXPECT_THAT(lose(), testing::ElementsAre("QuickBoostOfferScreen"));
    EXPECT_THAT(lose(), testing::IsEmpty());
    // Two days outlast the boost's time, so the same loss that brought nothing a moment ago brings
    // the offer again.
    Play("calendar 2 days");
    EXPECT_THAT(lose(), testing::ElementsAre("QuickBoostOfferScreen"));
}

TEST_F(PopupsTest, OpensCasesUnseenWhenAskedAndPassesOverOneThatFails) {
    ExpectError("Case could not be opened and stays queued");
    CasesManager& cases = Get<CasesManager>();
    // The unknown case stands first, so the two behind it open only if the pass goes on after a
    // failure. Two openings and a queue of one show that just the failed case was kept.
    cases.CaseIdToObtainQueue() = {UID::Hash("a case that is no more"), IronCase, IronCase};
    director().WaitAndShowPopup(false, false);
    EXPECT_TRUE(IsBlocked());
    Pass(1);
    EXPECT_EQ(CountOpenings(IronCase), 2);
    EXPECT_EQ(cases.CaseIdToObtainQueue().size(), 1u);
    EXPECT_FALSE(IsBlocked());
    // The unseen way must not even set up the case screen, which would leave this line in the log.
    EXPECT_THAT(log, testing::Not(HasSubstr("New case screen initialized")));
}

TEST_F(PopupsTest, ACaseThatCantBeSavedStaysQueuedAndGivesNothing) {
    ExpectError("Case could not be opened and stays queued");
    ExpectError("Is a directory");
    Get<CasesManager>().AddCaseToQueue(IronCase);
    Pass(2);
    const int32_t coins = Get<InventoriesManager>().GetItemAmount(Constants::SoftCurrencyId);
    const auto obstacle = folder.path / "PurchaseProtection.PendingWriteBatch.pending.tmp";
    // A directory in the place of the temporary file makes the write fail. It is put there after
    // the case was queued, so that the opening fails and not the queuing.
    std::filesystem::create_directory(obstacle);
    director().WaitAndShowPopup();
    Pass(0.5);
    std::filesystem::remove(obstacle);
    EXPECT_EQ(Get<InventoriesManager>().GetItemAmount(Constants::SoftCurrencyId), coins);
    EXPECT_EQ(Get<CasesManager>().CaseIdToObtainQueue().size(), 1u);
    EXPECT_FALSE(IsBlocked());
}

TEST_F(PopupsTest, APassBesideAShownCaseLeavesTheInputFree) {
    Get<CasesManager>().AddCaseToQueue(IronCase);
    director().WaitAndShowPopup();
    Pass(1);
    ASSERT_TRUE(ui().ContainsUiElement<NewOpenCaseScreen>());
    // A second pass while the case is on show must neither lock the input, which the player needs
    // to go through the case, nor open the case again: the count stays 1.
    director().WaitAndShowPopup(true, true);
    Pass(1);
    EXPECT_FALSE(IsBlocked());
    Play("tap-through\n wait-for Safe/Play");
    EXPECT_EQ(CountOpenings(IronCase), 1);
}

TEST_F(PopupsTest, ACaseOpensBelowASupportFormThatTheLoadingScreenOpened) {
    // The form must still be there once the case is shown, and both must close before the menu can
    // be played.
    Play(R"(
        given case IronCase
        wait-for LoadingScreen/Room/Support
        tap LoadingScreen/Room/Support
        wait-shown OpenCase
        expect SendReportScreen
        tap-through
        wait-for Safe/Play)");
}

TEST_F(PopupsTest, ACaseWaitsUntilAnothersBlockEnds) {
    director().BlockInput(true);
    Get<CasesManager>().AddCaseToQueue(IronCase);
    director().WaitAndShowPopup();
    Pass(1);
    EXPECT_EQ(CountOpenings(IronCase), 0);
    // Ending the other block is enough: the pass that was started under it is still waiting and
    // goes on without a new call.
    director().BlockInput(false);
    Pass(0.5);
    EXPECT_TRUE(ui().ContainsUiElement<NewOpenCaseScreen>());
}

TEST_F(PopupsTest, ACaseThatIsPaidDuringTheSearchWaitsForTheNextVisit) {
    // Run with loads of usual speed and with slow ones, as the case must stay away however long
    // the search takes to become a duel.
    for (const char* search : {"tap Safe/Play", "slow-loads 10\n tap Safe/Play"}) {
        SCOPED_TRACE(search);
        Play(search);
        Get<CasesManager>().AddCaseToQueue(IronCase);
        director().WaitAndShowPopup();
        Play("wait-shown \"Player health\"\n wait-gone \"Find opponent\"");
        EXPECT_FALSE(ui().ContainsUiElement<NewOpenCaseScreen>());
        LoadingManager& loading = Get<LoadingManager>();
        loading.Load(loading.MetaLoadingData(), 1.5f).Forget();
        Play("wait-shown OpenCase 10\n tap-through");
    }
    // One opening for each of the two rounds, so the pass begun during the search did not open the
    // case out of sight.
    EXPECT_EQ(CountOpenings(IronCase), 2);
}

TEST_F(PopupsTest, FreesTheInputWhenItIsDisabledInAPass) {
    director().YouAreLoser();
    director().WaitAndShowPopup();
    // Without the lock held here, finding it free at the end would prove nothing.
    ASSERT_TRUE(IsBlocked());
    director().GetObject().SetActive(false);
    Pass(1);
    EXPECT_FALSE(IsBlocked());
    EXPECT_FALSE(ui().ContainsUiElement<YouLostScreen>());
}

}  // namespace
}  // namespace game
