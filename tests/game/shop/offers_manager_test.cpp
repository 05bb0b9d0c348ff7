/*
 * Buys offers against a store whose answers the tests script, and checks what the player then
 * owns, in memory and after a kill. An offer is named by its entry in the authored config and goes
 * through the offers manager, either to the purse or, for an in-app price, to the store. Replies
 * are queued before the purchase that uses them. The save folder outlives a kill, so reopening
 * tells what was written from what was only held in memory.
 */
#include "game/shop/offers_manager.h"

#include <gmock/gmock.h>

#include "engine/content/content.h"
#include "game/publisher_sdk/test_store.h"
#include "game/services/events/events.h"
#include "game/services/events/events_manager.h"
#include "game/shop/in_app_price_handler.h"
#include "game/shop/in_app_transactions.h"
#include "tests/game/economy_test.h"

namespace game {

using testing::ElementsAre;
using testing::HasSubstr;

struct OffersTest : EconomyTest {
    static constexpr int32_t Crate = UID::Hash("Crate");
    // FirstGems and Gems share the product "gems" but pay 200 and 100, so a test can tell from the
    // amount which of them was granted. Broken mixes a payable reward with a case, Gone, that the
    // cases config below doesn't hold.
    std::shared_ptr<OffersConfig> offersConfig = Authored<OffersConfig>(R"({ "entries": {
        "GemsForCoins": { "_price": { "type": "ItemPrice", "_itemId": "SoftCurrencyId", "_amountFormula": 100 },
                          "_reward": { "type": "ItemReward", "_itemId": "HardCurrencyId", "_amountFormula": 5 } },
        "Crate": { "_price": { "type": "ItemPrice", "_itemId": "SoftCurrencyId", "_amountFormula": 100 },
                   "_reward": { "type": "CaseReward", "_caseId": "Crate", "_amountFormula": 1 } },
        "Broken": { "_price": { "type": "ItemPrice", "_itemId": "SoftCurrencyId", "_amountFormula": 100 },
                    "_reward": { "type": "ComplexReward", "_rewards": [
                        { "type": "ItemReward", "_itemId": "HardCurrencyId", "_amountFormula": 5 },
                        { "type": "CaseReward", "_caseId": "Gone", "_amountFormula": 1 } ] } },
        "Gift": { "_type": "NonConsumable", "_reward": { "type": "ItemReward", "_itemId": "HardCurrencyId", "_amountFormula": 1 } },
        "FirstGems": { "_type": "NonConsumable", "_price": { "type": "InAppPrice", "_androidInAppId": "gems" },
                       "_reward": { "type": "ItemReward", "_itemId": "HardCurrencyId", "_amountFormula": 200 } },
        "Gems": { "_price": { "type": "InAppPrice", "_androidInAppId": "gems" },
                  "_reward": { "type": "ItemReward", "_itemId": "HardCurrencyId", "_amountFormula": 100 } },
        "Pack": { "StaticsTag": { "BonusRewardAttribute": { "type": "ItemReward", "_itemId": "SoftCurrencyId", "_amountFormula": 50 } },
                  "_price": { "type": "InAppPrice", "_androidInAppId": "pack" },
                  "_reward": { "type": "ItemReward", "_itemId": "Elm", "_amountFormula": 3 } },
        "Nonsense": { "_price": { "type": "InAppPrice", "_androidInAppId": "nonsense" }, "_reward": { "type": "RarityAmountReward" } }
    } })");

    OffersTest() {
        ReadAuthored(R"({ "entries": { "Crate": {} } })", *casesConfig);
        AddAll<EventsManager, SupportReportManager>();
        Add<OffersManager>(*offersConfig);
        AddAll<InAppTransactions, InAppPriceHandler>();
        Start();
        OpenStore();
    }
    // Prices the three products that the in-app offers above refer to. Call it again after a
    // restart, as KillAndReopen does, before buying from the store.
    void OpenStore() {
        Content::Load<PriceList>("publisher_sdk/store").products = {{"gems", {4.99}}, {"pack", {2}}, {"nonsense", {1}}};
    }
    // The short pass lets the game run before the test looks, because purchases still open with
    // the store are expected to be granted by then.
    void KillAndReopen() {
        KillAndRestart();
        OpenStore();
        Pass(0.1);
    }

    OffersManager& Offers() { return Get<OffersManager>(); }
    TestStore& Store() { return Get<TestStore>(); }
    const OfferData& Offer(std::string_view name) { return *Offers().GetOfferData(UID::Hash(name)); }
    // Waits for the store, if it is asked.
    bool Buy(std::string_view name, std::shared_ptr<IReward> instead = nullptr) {
        // Polls for at most 100 steps of 0.1, so about 10 seconds of game time. A purchase that is
        // still open after that counts as failed.
        const Task<bool> purchase = Offers().TryExecute(Offer(name), std::move(instead));
        for (int i = 0; i < 100 && !purchase.IsDone(); ++i) Pass(0.1);
        return purchase.IsDone() && purchase.GetResult();
    }
    std::vector<int32_t> Purse() { return {AmountOf(Coins), AmountOf(Gems)}; }
};

TEST_F(OffersTest, AreBoughtWholeOrNotAtAll) {
    EXPECT_TRUE(Buy("GemsForCoins"));
    // The player starts with 500 coins: 500 - 100 = 400, and 5 gems arrive.
    EXPECT_THAT(Purse(), ElementsAre(400, 5));
    // The gems of this reward could be paid, but its case is unknown. Neither the price is taken
    // nor the payable half granted.
    EXPECT_FALSE(Buy("Broken"));
    EXPECT_THAT(Purse(), ElementsAre(400, 5));
    EXPECT_TRUE(Buy("Crate"));
    // Looking after a kill shows that the price, 400 - 100 = 300, and the case in the queue were
    // both written.
    KillAndReopen();
    EXPECT_THAT(Purse(), ElementsAre(300, 5));
    EXPECT_EQ(Get<CasesManager>().CaseIdToObtainQueue().size(), 1u);

    // A directory under the name of the temporary file makes writing the batch fail. The purchase
    // must then be undone in memory too: still 300 coins and one case.
    std::filesystem::create_directory(folder.path / "PurchaseProtection.PendingWriteBatch.pending.tmp");
    EXPECT_FALSE(Buy("Crate"));  // it can't be saved
    EXPECT_THAT(Purse(), ElementsAre(300, 5));
    EXPECT_EQ(Get<CasesManager>().CaseIdToObtainQueue().size(), 1u);
    EXPECT_THAT(log, HasSubstr("[PurchaseProtection] Offer failed"));
}

TEST_F(OffersTest, SomeAreHadOnce) {
    EXPECT_TRUE(Buy("Gift"));
    KillAndReopen();
    EXPECT_FALSE(Buy("Gift"));
    EXPECT_EQ(AmountOf(Gems), 1);
    // Forgetting the execution is what lets the same offer be had a second time; the kill before
    // has shown that it is remembered in the save.
    Offers().ResetExecution(Offer("Gift").Id());
    EXPECT_TRUE(Buy("Gift"));
}

TEST_F(OffersTest, TheStoresDeliveryIsGrantedOnce) {
    std::vector<std::string> told;
    Subscriptions subscriptions;
    subscriptions.Add(Get<EventsManager>().Subscribe<PurchaseCompleteEvent>(
        [&](const PurchaseCompleteEvent& event) { told.push_back(event.Complete ? "end" : "begin"); }));
    subscriptions.Add(
        Offers().OnOfferExecuted.Subscribe([&](const OfferData& offer) { told.push_back(offer.Id().Name()); }));
    // The store answers after a second and hands over the same purchase three times. Three Elm
    // rather than nine show that the repeats are recognised.
    Store().replies = {{.seconds = 1, .deliveries = 3}};
    const Task<bool> purchase = Offers().TryExecute(Offer("Pack"));
    EXPECT_FALSE(Buy("GemsForCoins"));  // one at a time
    Pass(2);
    EXPECT_TRUE(purchase.GetResult());
    EXPECT_EQ(AmountOf(Elm), 3);
    // 500 + 50 from the bonus attribute of Pack. The refused coin offer has taken nothing.
    EXPECT_EQ(AmountOf(Coins), 550);
    // The offer is announced between the two purchase events, so a listener may rely on that
    // order.
    EXPECT_THAT(told, ElementsAre("begin", "Pack", "end"));

    // Neither the cancelled purchase nor the restart may leave anything open: no further Elm
    // arrives, and the next offer isn't refused as a second one at a time.
    Store().replies = {{TestStore::Answer::Cancel}};
    EXPECT_FALSE(Buy("Pack"));
    KillAndReopen();
    EXPECT_EQ(AmountOf(Elm), 3);
    EXPECT_TRUE(Buy("GemsForCoins"));
}

TEST_F(OffersTest, WhatWasPaidBeforeACrashArrives) {
    // With no deliveries the payment is made but the game hears nothing of it before the kill. The
    // next start has to fetch it.
    Store().replies = {{.deliveries = 0}, {.deliveries = 0}};
    Offers().TryExecute(Offer("Gems")).Forget();
    Pass(1);
    KillAndReopen();
    EXPECT_EQ(AmountOf(Gems), 200);  // the first purchase of this product
    Store().replies = {{.deliveries = 0}};
    // The replacement reward is given only at the purchase, so it has to be saved with it to be
    // known after the kill.
    Offers().TryExecute(Offer("Gems"), Make<ItemReward>(Elm, 7)).Forget();
    Pass(1);
    KillAndReopen();
    EXPECT_EQ(AmountOf(Gems), 200);
    EXPECT_EQ(AmountOf(Elm), 7);  // what the player was promised
    // The first-time offer is used up by now, so the same product pays the plain 100: 200 + 100 =
    // 300.
    Store().replies = {{}};
    EXPECT_TRUE(Buy("Gems"));
    EXPECT_EQ(AmountOf(Gems), 300);
}

TEST_F(OffersTest, WhatCannotBeGrantedStaysWithTheStore) {
    Store().replies = {{}, {}};
    // The store takes the payment, but a reward of this type can't be granted. The log line has to
    // name the product and the transaction so that the payment can be traced.
    EXPECT_FALSE(Buy("Nonsense"));
    EXPECT_THAT(log,
                HasSubstr("path=UnsupportedReward; productId=nonsense; transactionId=TEST-000001; rewarded=False"));

    const auto blocked = folder.path / "PurchaseProtection.PendingWriteBatch.pending.tmp";
    std::filesystem::create_directory(blocked);
    // The payment goes through but the grant can't be written, so nothing is given yet. The
    // delivery stays open and is tried again when the focus returns, once the obstacle is gone.
    EXPECT_FALSE(Buy("Pack"));
    EXPECT_EQ(AmountOf(Elm), 0);
    std::filesystem::remove(blocked);
    application->OnFocus.Raise(true);  // the player comes back
    Pass(0.1);
    EXPECT_EQ(AmountOf(Elm), 3);
}

}  // namespace game
