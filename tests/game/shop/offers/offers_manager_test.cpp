/*
 * Buys offers with coins and through a scripted store, and checks that price, reward and record
 * stay together through refusals, blocked files, late answers and kills. A test queues the store's
 * replies, starts a purchase with Buy or TryExecute, lets time pass and compares the balances,
 * counted from 500 coins and no gems. A store purchase is granted when its delivery arrives, which
 * may be after a restart. Directories at the paths of temporary files make chosen writes fail. The
 * last two tests use the game's own content instead of the authored offers.
 */
#include "game/shop/offers/offers_manager.h"

#include <gmock/gmock.h>

#include "engine/base/settings_store.h"
#include "engine/content/content.h"
#include "game/core/attributes/tags.h"
#include "game/devtools/report/support_report_manager.h"
#include "game/items/rewards/reward_attributes.h"
#include "game/publisher_sdk/test_store.h"
#include "game/services/events/events_manager.h"
#include "game/services/timers/timer_manager.h"
#include "game/shop/offers/offer_attributes.h"
#include "game/shop/offers/offer_rules.h"
#include "game/shop/store/in_app_price_handler.h"
#include "game/shop/store/store_events.h"
#include "game/ui/loading/loading_manager.h"
#include "tests/game/economy_test.h"

namespace game {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// A reward whose handler answers when the test says so.
class SlowReward : public IReward {
    REFLECTED(SlowReward, IReward)
};
REGISTER(SlowReward)
class SlowRewardHandler : public RewardHandler {
    REFLECTED(SlowRewardHandler, RewardHandler)
public:
    // The type passed on ties this handler to SlowReward, so an offer that is executed with such a
    // reward ends up in TryReceive below.
    SlowRewardHandler() : RewardHandler(TypeOf<SlowReward>()) {}
    Task<bool> TryReceive(std::shared_ptr<IReward> reward, RewardSource source) override;

    // TryReceive waits for this, which keeps the purchase open until a test calls Set. A new one
    // has to be put here before a purchase starts, not while one is waiting.
    Completion<bool> granted;
};
REGISTER(SlowRewardHandler)
Task<bool> SlowRewardHandler::TryReceive(std::shared_ptr<IReward>, RewardSource) { co_return co_await granted; }

// A store that can't be reached, or that throws when it is asked to sell.
class BrokenStore : public TestStore {
    REFLECTED(BrokenStore, TestStore)
public:
    // Static, because a restart builds the store anew and the choice has to be made before that.
    static inline bool isReachable = true;
    Task<> Connect(std::string environment) override;
    void Buy(const Bundle&) override { throw std::runtime_error("the till is jammed"); }
};
REGISTER(BrokenStore)
Task<> BrokenStore::Connect(std::string environment) {
    // The environment goes into the message, so the log also shows which one the game asked for.
    if (!isReachable) throw std::runtime_error("no way to " + environment);
    co_return;
}

struct OffersTest : EconomyTest {
    using Answer = TestStore::Answer;
    static constexpr int32_t Crate = UID::Hash("Crate");
    // Some offers fail on purpose. Broken joins a good reward to a case that doesn't exist, and
    // Endless has an amount that no 32-bit number can hold. FirstGems and Gems share one product:
    // the first purchase gives 200 and uses up FirstGems, later ones give 100. OneCrate is Crate
    // that can be had once. Gift has no price and refers to Pack, whose bonus adds 50 coins to
    // each purchase.
    std::shared_ptr<OffersConfig> offersConfig = Authored<OffersConfig>(R"({ "entries": {
        "GemsForCoins": { "_price": { "type": "ItemPrice", "_itemId": "SoftCurrencyId", "_amountFormula": 100 },
                          "_reward": { "type": "ItemReward", "_itemId": "HardCurrencyId", "_amountFormula": 5 } },
        "Crate": { "_price": { "type": "ItemPrice", "_itemId": "SoftCurrencyId", "_amountFormula": 100 },
                   "_reward": { "type": "CaseReward", "_caseId": "Crate", "_amountFormula": 1 } },
        "Broken": { "_price": { "type": "ItemPrice", "_itemId": "SoftCurrencyId", "_amountFormula": 100 },
                    "_reward": { "type": "ComplexReward", "_rewards": [
                        { "type": "ItemReward", "_itemId": "HardCurrencyId", "_amountFormula": 5 },
                        { "type": "CaseReward", "_caseId": "Gone", "_amountFormula": 1 } ] } },
        "Endless": { "_price": { "type": "ItemPrice", "_itemId": "SoftCurrencyId", "_amountFormula": 100 },
                     "_reward": { "type": "ItemReward", "_itemId": "Elm", "_amountFormula": 1e39 } },
        "OneCrate": { "template": "Crate", "_type": "NonConsumable" },
        "NoCrate": { "_price": { "type": "ItemPrice", "_itemId": "SoftCurrencyId", "_amountFormula": 100 },
                     "_reward": { "type": "CaseReward", "_caseId": "Crate", "_amountFormula": 0 } },
        "LostCrate": { "_price": { "type": "ItemPrice", "_itemId": "SoftCurrencyId", "_amountFormula": 100 },
                       "_reward": { "type": "CaseReward", "_caseId": "Gone", "_amountFormula": 1 } },
        "Gift": { "StaticsTag": { "AlternativeOfferAttribute": "Pack" },
                  "_type": "NonConsumable", "_reward": { "type": "ItemReward", "_itemId": "HardCurrencyId", "_amountFormula": 1 } },
        "FirstGems": { "_type": "NonConsumable", "_price": { "type": "InAppPrice", "_androidInAppId": "gems" },
                       "_reward": { "type": "ItemReward", "_itemId": "HardCurrencyId", "_amountFormula": 200 } },
        "Gems": { "_price": { "type": "InAppPrice", "_androidInAppId": "gems" },
                  "_reward": { "type": "ItemReward", "_itemId": "HardCurrencyId", "_amountFormula": 100 } },
        "Pack": { "StaticsTag": { "BonusRewardAttribute": { "type": "ItemReward", "_itemId": "SoftCurrencyId", "_amountFormula": 50 } },
                  "_price": { "type": "InAppPrice", "_androidInAppId": "pack" },
                  "_reward": { "type": "ItemReward", "_itemId": "Elm", "_amountFormula": 3 } },
        "Unlisted": { "_price": { "type": "InAppPrice", "_androidInAppId": "unlisted" } },
        "Nonsense": { "_price": { "type": "InAppPrice", "_androidInAppId": "nonsense" }, "_reward": { "type": "RarityAmountReward" } }
    } })");
    // The product "unlisted" is left out here and in the prices, so its offer can't be sold.
    std::shared_ptr<InAppProducts> products =
        Authored<InAppProducts>(R"({ "_androidConsumableInAppIds": ["gems", "pack", "nonsense"] })");

    OffersTest() {
        // Crate is the one case there is, so the offers that name "Gone" have nothing to give.
        ReadAuthored(R"({ "entries": { "Crate": {} } })", *casesConfig);
        offersConfig->GetData(UID::Hash("Gems"))->AddAttribute<StaticsTag, BonusRewardAttribute>();  // holds no reward
        AddAll<SupportReportManager, TimerManager, OfferRules, SlowRewardHandler>();
        Add<OffersManager>(*offersConfig);
        Add<InAppPriceHandler>(*products);
        Start();
        OpenStore();
    }
    // Fills in the prices and runs frames, in which the store can deliver what is still owed.
    // After a restart a test can therefore check the balances at once.
    void OpenStore() {
        Content::Load<PriceList>("publisher_sdk/store").products = {{"gems", {4.99}}, {"pack", {2}}, {"nonsense", {1}}};
        Pass(0.1);
    }
    void KillAndReopen() {
        KillAndRestart();
        OpenStore();
    }

    OffersManager& Offers() { return Get<OffersManager>(); }
    TestStore& Store() { return Get<TestStore>(); }
    const OfferData& Offer(std::string_view name) { return *Offers().GetOfferData(UID::Hash(name)); }
    // Waits for the store, if it is asked.
    bool Buy(std::string_view name, std::shared_ptr<IReward> instead = nullptr) {
        // Waits 100 times 0.1 seconds, so 10 seconds at most. A purchase that is still open by
        // then gives false, the same as a refused one; a test that must tell them apart calls
        // TryExecute itself.
        const Task<bool> purchase = Offers().TryExecute(&Offer(name), std::move(instead));
        for (int i = 0; i < 100 && !purchase.IsDone(); ++i) Pass(0.1);
        return purchase.IsDone() && purchase.GetResult();
    }
    // Coins first, then gems.
    std::vector<int32_t> Purse() { return {AmountOf(Coins), AmountOf(Gems)}; }
};

TEST_F(OffersTest, AreBoughtWholeOrNotAtAll) {
    ExpectError("Offer failed; offerId=Crate");
    ExpectError("Is a directory");
    EXPECT_TRUE(Buy("GemsForCoins"));
    EXPECT_THAT(Purse(), ElementsAre(400, 5));
    // The price isn't taken, and the 5 gems that Broken could have given aren't given either.
    for (const char* name : {"Broken", "Endless"}) {
        EXPECT_FALSE(Buy(name));
        EXPECT_THAT(Purse(), ElementsAre(400, 5));
    }
    EXPECT_TRUE(Buy("Crate"));
    KillAndReopen();
    // 400 - 100 for the crate. Price and case both outlive the kill.
    EXPECT_THAT(Purse(), ElementsAre(300, 5));
    EXPECT_EQ(Get<CasesManager>().CaseIdToObtainQueue().size(), 1u);

    // Writes what is still waiting, so that the blocked write is the one of the next purchase.
    Get<DatabaseManager>().FlushPendingWrites();
    std::filesystem::create_directory(folder.path / "PurchaseProtection.PendingWriteBatch.pending.tmp");
    EXPECT_FALSE(Buy("Crate"));  // it can't be saved
    EXPECT_THAT(Purse(), ElementsAre(300, 5));
    EXPECT_EQ(Get<CasesManager>().CaseIdToObtainQueue().size(), 1u);
    EXPECT_THAT(log, HasSubstr("[PurchaseProtection] Offer failed"));
    EXPECT_THAT(log, testing::ContainsRegex("Case purchase committed; offerId=Crate .*; caseId=Crate; "
                                            "hardCurrencyBefore=5; hardCurrencyAfter=5; caseQueueCount=1"));
    // One case again: the second crate has left the queue, and its 100 coins are back.
    EXPECT_THAT(log, testing::ContainsRegex("Case purchase rolled back; offerId=Crate .*; caseQueueCount=1"));
}

TEST_F(OffersTest, WhatCannotBeHadIsRefusedBeforeAnybodyHearsOfIt) {
    const Subscription onPurchased = Offers().OnPurchased.Subscribe([](const IPrice&) { ADD_FAILURE(); });
    // Drops what the start has logged, so that the empty log below speaks for these refusals
    // alone.
    log.clear();
    // An amount of 0, an unknown case and a product that isn't listed are all found before a price
    // is taken.
    for (const char* name : {"NoCrate", "LostCrate", "Unlisted"}) EXPECT_FALSE(Buy(name)) << name;
    EXPECT_FALSE(Offers().TryExecute(nullptr).GetResult());
    EXPECT_THAT(log, IsEmpty());
}

TEST_F(OffersTest, APurchaseWaitsForItsGrant) {
    for (const bool isGranted : {false, true}) {
        // The last round has already answered its completion, so this one needs its own.
        Get<SlowRewardHandler>().granted = {};
        const Task<bool> purchase = Offers().TryExecute(&Offer("GemsForCoins"), Make<SlowReward>());
        Pass(3);
        Get<SlowRewardHandler>().granted.Set(isGranted);
        // No frame runs after Set, so the purchase has to end within that call.
        EXPECT_EQ(purchase.GetResult(), isGranted);
        KillAndReopen();
        // The refused round comes first and gives back the whole price, so the second one starts
        // from 500 coins too.
        EXPECT_EQ(AmountOf(Coins), isGranted ? 400 : 500);
    }
}

TEST_F(OffersTest, APurchaseThatIsDurableStandsThoughItsFilesLagBehind) {
    ExpectError("Is a directory");
    // This blocks the file of one table and not the batch, so the purchase is already durable when
    // the table can't be written.
    const std::filesystem::path obstacle = folder.path / "Offers.database.tmp";
    std::filesystem::create_directory(obstacle);
    EXPECT_TRUE(Buy("OneCrate"));
    EXPECT_THAT(log, HasSubstr("Offer committed; file recovery remains pending"));
    std::filesystem::remove_all(obstacle);
    KillAndReopen();
    // The kill comes after the obstacle is gone; the next start has the price paid once and one
    // case in the queue.
    EXPECT_EQ(AmountOf(Coins), 400);
    EXPECT_EQ(Get<CasesManager>().CaseIdToObtainQueue().size(), 1u);
}

TEST_F(OffersTest, WhatIsNotPaidWithItemsStandsOnAFullDisk) {
    ExpectError("Is a directory");
    int told = 0;
    const Subscription onExecuted = Offers().OnOfferExecuted.Subscribe([&](const OfferData&) { ++told; });
    const std::filesystem::path obstacle = folder.path / "PurchaseProtection.PendingWriteBatch.pending.tmp";
    std::filesystem::create_directory(obstacle);
    // Unlike the crate bought with coins, a gift isn't taken back when the batch can't be written.
    // It stays in memory until the flush below saves it.
    EXPECT_TRUE(Buy("Gift"));
    EXPECT_EQ(told, 1);
    std::filesystem::remove(obstacle);
    Get<DatabaseManager>().FlushPendingWrites();
    KillAndReopen();
    EXPECT_EQ(AmountOf(Gems), 1);
    // The record that the gift was had is saved along with the gem.
    EXPECT_FALSE(Buy("Gift"));
}

TEST_F(OffersTest, OffersReferToEachOtherAndCanBeCopied) {
    // Compares addresses: the attribute leads to the offer itself and not to a copy. The extra
    // parentheses keep the comma between the template arguments from splitting the macro's own.
    EXPECT_EQ((Offer("Gift").GetValue<StaticsTag, AlternativeOfferAttribute>()), &Offer("Pack"));
    const auto copy = Offer("Pack").CloneWithReward(Make<ItemReward>(Gems, 9));
    Store().replies = {{}};
    // The purchase gets a plain pointer, so copy has to live until it is done.
    const Task<bool> purchase = Offers().TryExecute(copy.get());
    Pass(1);
    EXPECT_TRUE(purchase.GetResult());
    // 500 + 50 coins from the bonus, and the 9 gems of the copy in place of 3 Elm.
    EXPECT_THAT(Purse(), ElementsAre(550, 9));  // with the bonus of the original
    EXPECT_EQ(Offer("Pack").Reward()->ToText(), "Item reward: Elm Amount:3");
}

TEST_F(OffersTest, SomeAreHadOnce) {
    EXPECT_TRUE(Buy("Gift"));
    KillAndReopen();
    // The record outlives the kill, and it takes ResetExecution to make the offer available again.
    EXPECT_FALSE(Buy("Gift"));
    EXPECT_EQ(AmountOf(Gems), 1);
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
    // The store delivers the same purchase three times, one second after it was asked.
    Store().replies = {{.seconds = 1, .deliveries = 3}};
    const Task<bool> purchase = Offers().TryExecute(&Offer("Pack"));
    EXPECT_FALSE(Buy("GemsForCoins"));  // one at a time
    Pass(2);
    EXPECT_TRUE(purchase.GetResult());
    EXPECT_EQ(AmountOf(Elm), 3);
    // 500 + 50 for the bonus, once. The refused offer took none of its 100 coins.
    EXPECT_EQ(AmountOf(Coins), 550);
    // The offer is announced between the two events of the purchase, and once in spite of three
    // deliveries.
    EXPECT_THAT(told, ElementsAre("begin", "Pack", "end"));

    Store().replies = {{TestStore::Answer::Cancel}};
    EXPECT_FALSE(Buy("Pack"));
    KillAndReopen();
    EXPECT_EQ(AmountOf(Elm), 3);
    EXPECT_TRUE(Buy("GemsForCoins"));
}

TEST_F(OffersTest, WhatWasPaidBeforeACrashArrives) {
    // With no deliveries the store takes the money and the game is killed before it hears of it.
    Store().replies = {{.deliveries = 0}, {.deliveries = 0}};
    Offers().TryExecute(&Offer("Gems")).Forget();
    Pass(1);
    KillAndReopen();
    EXPECT_EQ(AmountOf(Gems), 200);  // the first purchase of this product
    Store().replies = {{.deliveries = 0}};
    // The promised reward has to be saved before the store is asked, or after the kill the product
    // would give its usual gems.
    Offers().TryExecute(&Offer("Gems"), Make<ItemReward>(Elm, 7)).Forget();
    Pass(1);
    KillAndReopen();
    EXPECT_EQ(AmountOf(Gems), 200);
    EXPECT_EQ(AmountOf(Elm), 7);  // what the player was promised
    Store().replies = {{}};
    EXPECT_TRUE(Buy("Gems"));
    // 200 + 100: the promise of Elm was used up by its own purchase, and FirstGems by the first
    // one.
    EXPECT_EQ(AmountOf(Gems), 300);
}

TEST_F(OffersTest, EachDealThatMayStillBePaidKeepsItsOwnReward) {
    // How the store answers the second deal, the Elm had right after it, and the Elm had once the
    // deferred deals are approved.
    struct Case {
        Answer second;
        int32_t atOnce, whenApproved;
    };
    // The first deal is deferred and promises 5, the second promises 20. If the second is
    // cancelled or declined, its 20 must not go to the first, which pays 5. If it is bought, 20
    // come at once and 5 later. If both are deferred, 5 + 20 come together.
    for (const auto& [second, atOnce, whenApproved] :
         {Case{Answer::Cancel, 0, 5}, {Answer::Decline, 0, 5}, {Answer::Buy, 20, 25}, {Answer::Defer, 0, 25}}) {
        SCOPED_TRACE(atOnce + whenApproved);
        // The amounts of a round are counted from 0, so what the round before has paid is taken
        // away.
        Inventories().SetItemAmount(Elm, 0, {});
        Store().replies = {{Answer::Defer}, {second}};
        EXPECT_FALSE(Buy("Pack", Make<ItemReward>(Elm, 5)));
        EXPECT_EQ(Buy("Pack", Make<ItemReward>(Elm, 20)), second == Answer::Buy);
        EXPECT_EQ(AmountOf(Elm), atOnce);
        // The promises have to come from the saves, since the game that made them is gone when the
        // deals are approved.
        KillAndReopen();
        Store().ApproveDeferred();
        Pass(0.1);
        EXPECT_EQ(AmountOf(Elm), whenApproved);
    }
    Store().replies = {{}};
    EXPECT_TRUE(Buy("Pack"));
    EXPECT_EQ(AmountOf(Elm), 25 + 3);  // No reward of an older deal is left.
}

TEST_F(OffersTest, APurchaseWithoutAnAnswerIsGivenUpAndStillArrivesOnce) {
    Store().replies = {{Answer::Silence, 30}};
    const Task<bool> purchase = Offers().TryExecute(&Offer("Pack"), Make<ItemReward>(Elm, 7));
    // After 39 seconds the purchase is still open, and after 41 it is given up. Until then it
    // would block every other offer.
    Play("wait 5\n pause\n resume\n wait 34");
    EXPECT_FALSE(purchase.IsDone());  // The store's window was open for most of this time.
    Pass(2);
    EXPECT_FALSE(purchase.GetResult());
    EXPECT_TRUE(Buy("GemsForCoins"));
    Store().replies = {{Answer::Silence}};
    Offers().TryExecute(&Offer("Pack"), Make<ItemReward>(Elm, 100)).Forget();
    // The same silence without a pause: even after 60 seconds the purchase isn't given up.
    Pass(60, 0.25);
    EXPECT_TRUE(Offers().IsExecutingOffer());  // The player hasn't been away, so he may still be asked.
    // Both unanswered deals are approved after the first restart and pay 7 + 100. The second round
    // shows that approving again adds nothing.
    for (int time = 0; time < 2; ++time) {
        KillAndReopen();
        Store().ApproveDeferred();
        Pass(0.1);
        EXPECT_EQ(AmountOf(Elm), 107);
    }
}

TEST_F(OffersTest, WhatCannotBeGrantedStaysWithTheStore) {
    ExpectError("Unsupported IAP reward");
    ExpectError("Reward override cannot be persisted");
    ExpectError("path=UnsupportedReward");
    ExpectError("path=GrantRefused");
    ExpectError("path=GrantThrew");
    ExpectError("Is a directory");
    Store().replies = {{}, {}, {}};
    EXPECT_FALSE(Buy("Nonsense", Offer("Endless").Reward()));
    EXPECT_FALSE(Buy("Nonsense"));
    EXPECT_THAT(log, HasSubstr("path=UnsupportedReward; productId=nonsense; transactionId=TEST-"));
    EXPECT_THAT(log, HasSubstr("path=GrantRefused; productId=nonsense"));

    const auto blocked = folder.path / "PurchaseProtection.PendingWriteBatch.pending.tmp";
    // The store has been paid, but the grant can't be saved, so it isn't made and the transaction
    // stays unfinished.
    std::filesystem::create_directory(blocked);
    EXPECT_FALSE(Buy("Pack"));
    EXPECT_EQ(AmountOf(Elm), 0);
    std::filesystem::remove(blocked);
    // Coming back to the game makes it take up the unfinished transaction again, so Elm arrives
    // without another purchase.
    application->OnFocus.Raise(true);  // the player comes back
    Pass(0.1);
    EXPECT_EQ(AmountOf(Elm), 3);
}

TEST_F(OffersTest, ATransactionThatIsDurableIsNotGrantedAgain) {
    // Blocks the table of transactions, so the receipt throws and the transaction doesn't count as
    // committed yet.
    const std::filesystem::path obstacle = folder.path / "Purchases.Transactions.database.tmp";
    std::filesystem::create_directory(obstacle);
    EXPECT_ANY_THROW(Offers().ReceiveInAppTransaction("pack", "7").GetResult());
    EXPECT_FALSE(Offers().IsInAppTransactionCommitted("pack", "7"));
    std::filesystem::remove_all(obstacle);
    EXPECT_TRUE(Offers().ReceiveInAppTransaction("pack", "7").GetResult());
    EXPECT_TRUE(std::filesystem::exists(folder.path / "Purchases.Transactions.database"));
    // 3 and not 6: two calls with the same product and id add up to one grant.
    EXPECT_EQ(AmountOf(Elm), 3);
}

TEST_F(OffersTest, SavesThatMoveToAnotherDeviceCanStillBuy) {
    for (int device = 1; device <= 2; ++device) {
        Store().replies = {{}};
        EXPECT_TRUE(Buy("Pack"));
        EXPECT_EQ(AmountOf(Elm), 3 * device);
        // The store forgets what it knew, as on a new device, while the game's saves stay. The
        // amount therefore goes on from 3 to 6.
        application->settingsStore->SetText("KelvaraTessik.TestStore", "");
        Restart();
        OpenStore();
    }
}

TEST_F(OffersTest, ReceiptsAreToldApartByProductAndEndWithTheGame) {
    ExpectError("path=NoTransactionId");
    InAppPriceHandler& handler = Get<InAppPriceHandler>();
    // Both products use the id "1", and neither may be taken for the other. False means that the
    // receipt isn't settled yet, so the store has to keep it.
    for (const char* product : {"pack", "gems"}) EXPECT_FALSE(handler.OnPurchaseComplete({product, "1"}));
    EXPECT_FALSE(handler.OnPurchaseComplete({"pack", " "}));
    Pass(0.1);
    // 50 coins from the bonus of Pack and the 200 gems of a first purchase, so both receipts were
    // granted.
    EXPECT_THAT(Purse(), ElementsAre(550, 200));
    // True at once, because this product and id are committed by now.
    EXPECT_TRUE(handler.OnPurchaseComplete({"pack", "1"}));

    handler.OnPurchaseComplete({"pack", "2"});
    // No frame runs between the receipt and the restart, so the grant is cancelled before it pays.
    Restart();
    EXPECT_THAT(log, HasSubstr("path=Cancelled; productId=pack; transactionId=2"));
    EXPECT_EQ(AmountOf(Elm), 3);
}

TEST_F(OffersTest, AnnouncedContentIsGrantedAndSaved) {
    // The product "stones" belongs to no offer and adds nothing; the two announcements of "gems"
    // come to 200 together.
    for (const char* product : {"gems", "gems", "stones"}) Get<EventsManager>().Fire(ReceiveInAppContentEvent{product});
    KillAndReopen();
    EXPECT_EQ(AmountOf(Gems), 200);
    EXPECT_TRUE(Offers().CheckExecution(Offer("FirstGems").Id()));
}

TEST_F(OffersTest, AStoreThatFailsBlocksNoOtherOffer) {
    ExpectError("no way to production");
    ExpectError("Purchase request failed");
    ExpectError("the till is jammed");
    Add<BrokenStore>();
    // In the first round the store can't be connected to. In the second it connects, but throws
    // when it is asked to sell.
    for (const auto& [isReachable, line] :
         {std::pair(false, "no way to production"), {true, "Purchase request failed; productId=pack"}}) {
        BrokenStore::isReachable = isReachable;
        KillAndReopen();
        EXPECT_FALSE(Buy("Pack"));
        EXPECT_THAT(log, HasSubstr(line));
        // A purchase that failed must not count as still running, or this one would be refused.
        EXPECT_TRUE(Buy("GemsForCoins"));
    }
}

using ShopContentTest = GameTest;

TEST_F(ShopContentTest, EveryProductOfAnOfferIsListedAndHasAPrice) {
    for (const auto& offer : Content::Load<OffersConfig>("configs/offers").Datas()) {
        const auto* price = Cast<InAppPrice>(offer->Price().get());
        // Offers that are free or paid with items have no product to look up.
        if (!price) continue;
        const std::string& product = price->AndroidInAppId();
        EXPECT_TRUE(Content::Load<InAppProducts>("configs/in_app_products").Contains(product)) << product;
        EXPECT_TRUE(Content::Load<PriceList>("publisher_sdk/store").products.Contains(product)) << product;
    }
}

TEST_F(ShopContentTest, ATransactionWaitsForTheFirstScenes) {
    AddAll();
    Start();
    Pass(0.1);
    // The receipt comes while the game is still loading, so it has to wait.
    Get<InAppPriceHandler>().OnPurchaseComplete({"no_ads", "1"});
    // Checked before each frame, so a grant during loading is caught at once. The limit of 2000
    // keeps a load that doesn't end from hanging the test.
    for (int frame = 0; frame < 2000 && !Get<LoadingManager>().IsInitialized(); ++frame) {
        ASSERT_FALSE(Get<OffersManager>().IsInAppTransactionCommitted("no_ads", "1"));
        application->Frame();
    }
    // Gives the waiting transaction frames to be granted in, once loading is over.
    Pass(0.1);
    EXPECT_EQ(Get<TokensManager>().GetTokenAmount(Constants::NoAdsTokenId), 1);
}

}  // namespace game
