/*
 * Plays the test versions of the store, the adverts and the analytics through the same
 * KelvaraTessik calls that the game uses. Answers are either scripted in the `replies` of the
 * store and the adverts or, when none is left, given by pushing the buttons of a window. Answers
 * to a purchase or a video arrive in later frames, so the tests let time pass after each call
 * before they look at what the listeners were told. Kills in between check what is kept from run
 * to run.
 */
#include <gmock/gmock.h>

#include "engine/base/files.h"
#include "engine/base/register.h"
#include "engine/content/content.h"
#include "engine/input/input.h"
#include "engine/scene/scenes.h"
#include "engine/ui/controls.h"
#include "engine/ui/ui.h"
#include "game/publisher_sdk/debug_screen.h"
#include "game/publisher_sdk/kelvara_tessik.h"
#include "game/publisher_sdk/publisher_kit.h"
#include "game/publisher_sdk/test_adverts.h"
#include "game/publisher_sdk/test_store.h"
#include "tests/game/game_test.h"

namespace game {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// The game's side of the store.
class Buyer : public Object, public IPurchaseListener {
    REFLECTED(Buyer, Object, IPurchaseListener)
public:
    // The result tells the store whether the purchase is settled. While it is false, the store has
    // to deliver the same transaction again.
    bool OnPurchaseComplete(const ProductReceivedInfo& product) override {
        // The first transaction becomes 1, the next new one 2, and a repeated one keeps its
        // number. "got gems 1" told twice is therefore one purchase delivered twice, not two
        // purchases.
        if (!numbers.Contains(product.TransactionID)) numbers.Add(product.TransactionID, numbers.size() + 1);
        told.push_back("got " + product.ProductId + " " + std::to_string(numbers[product.TransactionID]));
        return confirms;
    }
    void OnPurchaseFailure(PurchaseFailureReason reason, const ProductReceivedInfo* product,
                           const std::string&) override {
        told.push_back(std::string(GetName(reason)) + " " + product->ProductId);
    }
    void OnPurchaseDeferred(const ProductReceivedInfo* product) override {
        told.push_back("later " + product->ProductId);
    }
    std::vector<std::string> told;
    Map<std::string, size_t> numbers;  // the transactions in the order in which they first came
    bool confirms = true;
};
REGISTER(Buyer)

std::vector<std::string> pressed;
// A page with one control of each kind. The callbacks write to the shared list `pressed`, and the
// label reads its size.
class BarrelDebugger : public CustomDebugger {
    REFLECTED(BarrelDebugger, CustomDebugger)
    std::string GetTitle() const override { return "Barrels"; }
    void SetupScreen(Screen& screen) override {
        screen.Label("Pressed", [] { return std::to_string(pressed.size()); });
        screen.Button("Roll", [] { pressed.push_back("roll"); });
        screen.Toggle("Burning", true, [](bool isOn) { pressed.push_back(isOn ? "on" : "off"); });
    }
};
REGISTER(BarrelDebugger)

}  // namespace

struct PublisherSdk : GameTest {
    PublisherSdk() { Begin(); }
    // Has to run again after a kill: it sets the prices, fetches the store and the adverts from
    // the container anew and registers the buyer. The buyer itself belongs to the fixture and
    // keeps its list and numbers across runs.
    void Begin() {
        PriceList& prices = Content::Load<PriceList>("publisher_sdk/store");
        prices.products = {{"gems", {4.99, true}}, {"no_ads", {2.5, false}}};
        store = &application->container->GetOrRegister<TestStore>();
        adverts = &application->container->GetOrRegister<TestAdverts>();
        KelvaraTessik::RegisterIAPListener(buyer);
    }
    void KillAndBegin() {
        KillAndRestart();
        Begin();
    }
    // A missing button ends this helper but not the test that called it. The short wait gives the
    // answer time to reach the listeners.
    void Push(const char* button) {
        SceneObject* object = application->scenes->FindObject(button);
        ASSERT_NE(object, nullptr) << button;
        object->GetComponent<PushButton>()->Push();
        Pass(0.1);
    }

    Buyer buyer;
    TestStore* store;
    TestAdverts* adverts;
};

TEST_F(PublisherSdk, TheStoreDeliversAPurchaseUntilTheGameConfirmsIt) {
    EXPECT_EQ(KelvaraTessik::GetLocalizedProductPriceInfo("gems").formattedPrice, "$4.99");
    buyer.confirms = false;
    // The reply delivers the one transaction twice, and the buyer confirms neither. A third
    // delivery after the kill is confirmed, so the second SendPendingPurchases and the restoring
    // bring nothing more.
    store->replies = {{.deliveries = 2}};
    KelvaraTessik::Purchase({"gems"});
    EXPECT_THAT(buyer.told, IsEmpty());  // not within the call
    Pass(0.1);
    KillAndBegin();
    buyer.confirms = true;
    KelvaraPurchasing::SendPendingPurchases(buyer);
    KelvaraPurchasing::SendPendingPurchases(buyer);
    KelvaraTessik::RestorePurchases();
    EXPECT_THAT(buyer.told, ElementsAre("got gems 1", "got gems 1", "got gems 1"));
}

TEST_F(PublisherSdk, TheStoreRefusesDefersAndRestores) {
    // The replies are used up in order by purchases that get as far as being answered. "stones" is
    // unknown to the price list and takes none, so the two purchases of gems get Decline and
    // Defer, and no_ads gets the one that lasts 3 seconds.
    store->replies = {{TestStore::Answer::Decline}, {TestStore::Answer::Defer}, {.seconds = 3}};
    for (const char* product : {"stones", "gems", "gems"}) {
        KelvaraTessik::Purchase({product});
        Pass(0.1);
    }
    KelvaraTessik::Purchase({"no_ads"});
    Pass(0.1);
    // Falls into the 3 seconds of no_ads and is refused, as one purchase runs at a time.
    KelvaraTessik::Purchase({"gems"});
    Pass(0.1);
    // The deferred gems arrive while no_ads is still under way, so they get number 1 and no_ads
    // gets 2.
    store->ApproveDeferred();
    Pass(3);
    // Brings back no_ads under its old transaction, but not the gems. It delivers within the call,
    // as no time passes before the check.
    KelvaraTessik::RestorePurchases();
    EXPECT_THAT(buyer.told, ElementsAre("UnknownProduct stones", "Declined gems", "later gems",
                                        "AnotherPurchaseRuns gems", "got gems 1", "got no_ads 2", "got no_ads 2"));
}

TEST_F(PublisherSdk, ThePlayerIsAskedWhetherToBuy) {
    // No reply is scripted, so a window asks instead and the purchase waits for a button.
    KelvaraTessik::Purchase({"gems"});
    Pass(0.1);
    Push("Answers/No");
    KelvaraTessik::Purchase({"gems"});
    Pass(0.1);
    Push("Answers/Yes");
    EXPECT_THAT(buyer.told, ElementsAre("Cancelled gems", "got gems 1"));
    EXPECT_EQ(application->scenes->FindObject("KitWindow"), nullptr);
}

TEST_F(PublisherSdk, ARewardIsEarnedByWhoSaysThatHeHasWatched) {
    std::vector<std::string> told;
    const Subscription onReward =
        RewardedEvents::OnRewardReceived().Subscribe([&](const std::string&) { told.push_back("reward"); });
    const auto note = [&](bool isWatched) { told.push_back(isWatched ? "watched" : "closed"); };
    for (const char* answer : {"Answers/No", "Answers/Yes"}) {
        KelvaraTessik::ShowRewardedVideo(note, "x2");
        // While one video is open, no other is on offer.
        EXPECT_FALSE(KelvaraTessik::IsRewardedVideoAvailable());
        Pass(0.1);
        // Measured with the video already open: a whole second passes outside, and the game's
        // clock may move by less than 0.1.
        const double time = application->clock->GetTime();
        Pass(1);
        EXPECT_LT(application->clock->GetTime(), time + 0.1) << "the game must stand still";
        Push(answer);
    }
    const double time = application->clock->GetTime();
    // With isRewardedBefore off, the reward event does not come, yet the callback still gets true.
    // The expected list thus ends with two "watched" and holds one "reward".
    adverts->replies = {{.isWatched = true, .seconds = 1, .isRewardedBefore = false}};
    KelvaraTessik::ShowRewardedVideo(note, "x2");
    Pass(2);
    EXPECT_GT(application->clock->GetTime(), time + 1);
    EXPECT_THAT(told, ElementsAre("closed", "reward", "watched", "watched"));
}

TEST_F(PublisherSdk, InterstitialsKeepTheirPace) {
    auto& pace = *KelvaraTessik::GetItem<AdFrequencyConfiguration>();
    pace.delayInSecondsBeforeFirstInterstitialAd = 10;
    pace.delayInSecondsBetweenInterstitialAds = 20;
    pace.maxGamesBetweenInterstitialAds = 2;
    // More replies than the test needs, so no advert opens a window that would wait for an answer.
    adverts->replies.resize(9);
    adverts->isInterstitialLoaded = true;
    int shown = 0, refused = 0;
    // Waits, asks for an interstitial and returns how many were shown so far. The callback is told
    // of refusals too, which `refused` counts.
    const auto show = [&](double wait) {
        Pass(wait);
        KelvaraTessik::ShowInterstitial([&](bool isShown) { ++(isShown ? shown : refused); }, false, "end");
        Pass(0.1);
        return shown;
    };
    // Refused at 9 of the 10 seconds before the first one, and shown a second later. The next is
    // refused after 19 of the 20 seconds in between and shown a second later.
    EXPECT_EQ(show(9), 0);
    EXPECT_EQ(show(1), 1);
    EXPECT_EQ(show(19), 1);
    EXPECT_EQ(show(1), 2);
    // Two finished games reach maxGamesBetweenInterstitialAds, so the next one comes without
    // waiting for the 20 seconds.
    KelvaraTessik::OnGameFinished({});
    KelvaraTessik::OnGameFinished({});
    EXPECT_EQ(show(1), 3);
    adverts->isInterstitialLoaded = false;  // as in the game that players have
    EXPECT_EQ(show(99), 3);
    adverts->isInterstitialLoaded = true;
    KelvaraTessik::EnablePremium();
    EXPECT_EQ(show(99), 3);
    // The four are the ones asked for too early at first, too early in between, without a loaded
    // advert and as a premium player.
    EXPECT_EQ(refused, 4);
}

TEST_F(PublisherSdk, TheTimeBeforeTheFirstInterstitialCountsOverRuns) {
    // Sets the loaded flag and the delay at each call, so that both hold in the second run as
    // well.
    const auto canShow = [this] {
        adverts->isInterstitialLoaded = true;
        KelvaraTessik::GetItem<AdFrequencyConfiguration>()->delayInSecondsBeforeFirstInterstitialAd = 10;
        return KelvaraTessik::InterstitialCanBeShown();
    };
    Pass(6);
    EXPECT_FALSE(canShow());
    application->OnPause.Raise(true);  // A phone ends the game in the background without another word.
    KillAndBegin();
    // 6 seconds of the first run and 3 of this one make 9, short of 10. Two more make 11.
    Pass(3);
    EXPECT_FALSE(canShow());
    Pass(2);
    EXPECT_TRUE(canShow());
}

TEST_F(PublisherSdk, EventsGoToAFileOneALine) {
    // The provider's properties are added to each event. "coins" gets arena 2 from it, while "won"
    // brings its own arena 3, which wins.
    ParametersAnalyticsContext::SetProvider([] { return AnalyticsProperties{{"arena", 2}}; });
    KelvaraTessik::OnItemTransaction({.itemName = "coins", .nbUnits = 5, .balance = 12});
    KelvaraTessik::TrackCustomEventWithContext("won", {{"arena", 3}}, "attribution", {AnalyticsProvider::Kelvara});
    EXPECT_EQ(
        ReadFile(folder.path / "KelvaraAnalyticsSDK/events.txt"),
        R"({"event":"item_transaction","time":"2026-01-05T00:00:00.0000000Z","properties":{"itemType":"soft_currency",)"
        R"("itemName":"coins","nbUnits":5,"transactionType":"In","balance":12,"level":"","placement":"","arena":2}})"
        "\n"
        R"({"event":"won","time":"2026-01-05T00:00:00.0000000Z","type":"attribution","destinations":[0],)"
        R"("properties":{"arena":3}})"
        "\n");
}

TEST_F(PublisherSdk, KnowsThePlayersTestsOnceItIsReady) {
    EXPECT_NE(OrvantaManager::GetConfigurationManager().GetCurrentConfig(), nullptr);
    PublisherKit::Current().Delay();
    // After Delay() there is no current configuration, so code that reads it has to cope with
    // null.
    EXPECT_EQ(OrvantaManager::GetConfigurationManager().GetCurrentConfig(), nullptr);
}

TEST_F(PublisherSdk, TestersHavePagesOfTheGamesOwn) {
    // Called for its effect alone: the kit must exist before the key is pressed.
    PublisherKit::Current();
    application->input->Feed(KeySample{Key::F1, true});
    Pass(0.1);
    const auto tap = [&](const char* text) {
        for (const ShownElement& element : application->ui->ListShown())
            if (element.pressable && element.text == text) {
                // Touch and release are fed in separate frames, so that the UI sees both. The
                // search ends at the first match because a tap can change what is shown.
                application->input->Feed(FingerSample{.touching = true, .position = element.position});
                application->Frame();
                application->input->Feed(FingerSample{.touching = false, .position = element.position});
                application->Frame();
                return;
            }
        ADD_FAILURE() << "no " << text;
    };
    tap("Roll");
    EXPECT_TRUE(application->ui->FindShown("Switch"));
    // Just the tap is noted: showing the toggle with its first value does not call its callback.
    EXPECT_THAT(pressed, ElementsAre("roll"));
    const auto shown = application->ui->ListShown();
    // The label's text is read anew, so it already counts the tap.
    EXPECT_TRUE(std::ranges::any_of(shown, [](const auto& element) { return element.text == "Pressed: 1"; }));
}

}  // namespace game
