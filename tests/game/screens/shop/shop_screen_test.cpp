/*
 * Plays scripted taps and waits against the real shop screen, then compares balances, tokens,
 * saved counters and the log with what should have been sold. The fixture starts from the 100 gems
 * and 1000 coins that ShopTest gives, and the totals in the scripts build on these. Answers of the
 * store and of the adverts are queued in their replies before the tap that uses them. Tests about
 * loading, killing or late approval also steer time, so the order of script steps and direct calls
 * is part of what they check.
 */
#include "game/screens/shop/shop_screen.h"

#include <gmock/gmock.h>

#include "engine/base/files.h"
#include "engine/base/format.h"
#include "engine/content/content.h"
#include "engine/ui/scroll_view.h"
#include "game/core/attributes/tags.h"
#include "game/items/item_attributes.h"
#include "game/items/items_config.h"
#include "game/progression/upgrades/upgrade_attributes.h"
#include "game/progression/upgrades/upgrade_manager.h"
#include "game/screens/shop/shop_offers_swipe_controller.h"
#include "game/services/saves/database_manager.h"
#include "game/services/timers/timer_manager.h"
#include "game/shop/adverts/rewarded_ad_price_handler.h"
#include "game/tasks/daily_offers_manager.h"
#include "game/wall_meta/wall_feature.h"
#include "tests/game/screens/shop/shop_test.h"

namespace game {

using Answer = TestStore::Answer;

struct ShopScreenTest : ShopTest {
    template <class T>
    T& Find() {
        // Hidden objects are searched too. The result is dereferenced unchecked, so the screen and
        // the component must exist by then.
        return *ui().GetUiElement<ShopScreen>()->GetObject().GetComponentInChildren<T>(Inactive::Include);
    }
    int CountReportedPurchases() {
        // The count is read back from the database, so writes still waiting must go out first or
        // the latest purchase would be missed. No record, or a record without this key, counts as
        // 0.
        Get<DatabaseManager>().FlushPendingWrites();
        const auto counts = Get<DatabaseManager>().Find<Map<std::string, int>>("AnalyticsEvents");
        const int* count = counts ? counts->Find("_purchase") : nullptr;
        return count ? *count : 0;
    }
    // The game without adverts is on sale once an advert has come between duels.
    void SellNoAdverts() {
        // The flag goes straight into the save file, so the game has to start again to take it up.
        ReplaceFile(folder.path / "AdvertisementManagerKey.database", R"({"NoAdsUnlocked":true})");
        Restart();
        WaitForMenu();
    }
    // An offer has run out when its timer lies in the past and its token says it was offered. Both
    // ids are built from the weapon's name: "RareShotgun" gives "RareShotgunTimer" and
    // "RareShotgunOffered".
    void LetRunOut(const std::string& weapon) {
        Get<TimerManager>().SetTimer(UID::FromName(weapon + "Timer"), TimeSpan::FromHours(-1));
        Get<TokensManager>().RegisterToken(UID::FromName(weapon + "Offered"));
    }
};

// The two counters lead to different places in one scroll view: gems to about 0.7 of its height,
// coins to its end at 0.
TEST_F(ShopScreenTest, TheCountersOpenItAtTheirCurrency) {
    Play("tap Gems/More/Button\n wait 0.2\n expect FreeGems/Buy");
    EXPECT_NEAR(Find<ScrollView>().GetNormalizedPosition().y, 0.7f, 0.01f);
    Play("tap Coins/More/Button\n wait 0.2\n expect Coins250/Buy");
    EXPECT_NEAR(Find<ScrollView>().GetNormalizedPosition().y, 0, 0.01f);
    Play("open BlackMarketScreen\n wait 0.1\n expect-not Coins/More/Button");
}

// Walks through four layouts: an offer in the carousel without walls, then with walls, then with
// adverts already removed, then with the offer bought. Each changes which sections stand around
// the currencies, so a fixed scroll position would not do.
TEST_F(ShopScreenTest, TheCountersFindTheirCurrencyWhicheverSectionsAreThere) {
    // Starts and ends on the home screen, so that it can be called again after each change of
    // state.
    const auto expectBoth = [&] {
        Play(
            "tap Gems/More/Button\n wait 0.2\n wait-for Gems80/Buy 1\n tap Coins/More/Button\n wait 0.2\n"
            "wait-for Coins250/Buy 1\n tap ButtonsPanel/Home\n wait 0.2");
    };
    WallFeatureData::Current().wallEnabled = false;
    LetRunOut("RareShotgun");
    expectBoth();
    application->container->GetOrRegister<WallFeatureData>().wallEnabled = true;
    expectBoth();
    Get<TokensManager>().RegisterToken(Constants::NoAdsTokenId);
    expectBoth();
    Get<TokensManager>().RegisterToken(UID::FromName("RareShotgunBought"));
    expectBoth();
}

// ---- the store

TEST_F(ShopScreenTest, EveryAnswerOfTheStoreLeavesAUsableShopAndPaysWhatWasBought) {
    // The gems are the gain of this case alone, while purchases is the running total of reports
    // since the test began.
    struct Case {
        TestStore::Reply reply;
        int gems, purchases;
    };
    OpenShopAt("Gems80/Buy");
    // The order matters: the first successful purchase uses up the bonus, so it brings 80 + 80 =
    // 160 and the next one only 80. The double delivery must still pay and report once, and a
    // deferred purchase adds neither gems nor a report.
    for (const auto& [reply, gained, purchases] : {
             Case{{Answer::Cancel, 0.5}, 0, 0},
             Case{{Answer::Decline, 0.5}, 0, 0},
             Case{{Answer::Buy, 0.5, 2}, 160, 1},  // delivered twice, with the bonus of the first purchase
             Case{{Answer::Buy, 0.5}, 80, 2},
             Case{{Answer::Defer, 0.5}, 0, 2},
         }) {
        const int before = gems();
        store().replies = {reply};
        // Five taps meet a single queued reply. Whatever the answer, the overlay must come and go
        // and the button must return without a kit window.
        Play(
            "hammer Gems80/Buy 5\n expect PurchasingProcessScreen\n wait-gone PurchasingProcessScreen\n"
            "wait-for Gems80/Buy\n expect-not KitWindow");
        EXPECT_EQ(gems() - before, gained);
        EXPECT_EQ(CountReportedPurchases(), purchases);
    }
    // The bonus is used up per pack: buying Gems80 leaves the one on Gems220 in place.
    Play("expect-not Gems80/Bonus\n expect Gems220/Bonus");
}

// The late approval still pays the first bonus, 100 + 160 = 260. After that the label is gone and
// the next purchase adds a plain 80, making 340.
TEST_F(ShopScreenTest, AFirstPackThatIsApprovedLaterDoesNotJamItsCard) {
    OpenShopAt("Gems80/Buy");
    store().replies = {{Answer::Defer}, {Answer::Buy}};
    Play("tap Gems80/Buy\n wait 0.5");
    store().ApproveDeferred();
    Play(
        "wait 1\n expect-item HardCurrencyId 260\n wait-for Gems80/Buy\n tap Gems80/Buy\n expect-not Gems80/Bonus\n"
        "tap Gems80/Buy\n wait 1\n expect-item HardCurrencyId 340");
}

// Kills the game 0, 1 or 2 frames after the tap, with the purchase either delivered in that
// session or not. Money taken must turn into exactly one pack after the return, and no money taken
// into none.
TEST_F(ShopScreenTest, APurchaseIsPaidOnceWheneverTheGameIsKilled) {
    for (const int deliveries : {0, 1})
        for (int frames = 0; frames < 3; ++frames) {
            // Starting from zero makes the final balance equal to the payout. It is flushed so
            // that the kill cannot bring back an older balance.
            Give(Constants::HardCurrencyId, 0);
            Get<DatabaseManager>().FlushPendingWrites();
            // Asked anew in each round, because an earlier round may have used up the first
            // purchase and with it the doubled pack.
            const int pack = Get<OffersManager>().CheckExecution(GetOffer("FirstGems80")->Id()) ? 80 : 160;
            OpenShopAt("Gems80/Buy");
            store().replies = {{Answer::Buy, 0, deliveries}};
            // Emptied so that the search below finds only a purchase of this round.
            log.clear();
            Play("tap Gems80/Buy");
            Pass(frames / 60.0);
            const bool hasPaid = log.find("is bought in a test") != log.npos;
            KillAndReturn();
            EXPECT_EQ(gems(), hasPaid ? pack : 0) << frames << " frames, " << deliveries << " deliveries";
        }
}

// The first purchase is over within the 2 seconds waited, so an overlay that finishes loading late
// must not appear for it. The second is held for 5 seconds, so the overlay has to show, and then
// leave with the shop although the purchase is still running.
TEST_F(ShopScreenTest, TheOverlayFollowsThePurchaseWhileItLoadsAndGoesWithTheShop) {
    store().replies = {{Answer::Cancel}, {Answer::Cancel, 5}};
    Play("slow-loads 30\n tap ButtonsPanel/Shop\n wait-for Wooden/Buy");
    // Called directly rather than through the card, so the test doesn't depend on the button being
    // ready.
    Get<OffersManager>().TryExecute(GetOffer("Gems80")).Forget();
    Play("wait 2\n expect-not PurchasingProcessScreen");
    Get<OffersManager>().TryExecute(GetOffer("Gems80")).Forget();
    Play("wait 0.1\n expect PurchasingProcessScreen");
    ui().GetUiElement<NewBotScreen>()->OpenMenu();
    Play("wait 0.1\n expect-not PurchasingProcessScreen");
}

TEST_F(ShopScreenTest, TheOverlayDoesNotStayWhenTheShopIsLeftWhileItLoads) {
    Play("slow-loads 30\n tap ButtonsPanel/Shop\n wait-for Wooden/Buy");
    ui().GetUiElement<NewBotScreen>()->OpenMenu();
    Play("wait 2\n expect-not PurchasingProcessScreen\n wait-for Safe/Play 1");
}

// A card still loading when the player goes home must stay closed. The last steps repeat the tap
// without leaving, which proves that the card does open otherwise.
TEST_F(ShopScreenTest, ACardThatArrivesAfterTheShopIsLeftDoesNotOpen) {
    OpenShopAt("\"Starter pack/Block/Banner/Buy\"");
    Play("expect-count \"No adverts/Block\" 0");
    SellNoAdverts();
    OpenShopAt("\"No adverts/Block/Banner/Buy\"");
    Play("slow-loads 30\n tap \"No adverts/Block/Banner/Buy\"\n tap ButtonsPanel/Home\n wait 2\n expect-not NoAdsCard");
    OpenShopAt("\"No adverts/Block/Banner/Buy\"");
    Play("tap \"No adverts/Block/Banner/Buy\"\n wait 0.2\n expect NoAdsCard");
}

// Two replies are queued for two products, and the hammered taps must use up exactly these.
// Closing the card without buying has to leave the banner usable.
TEST_F(ShopScreenTest, OneTimeCardsSellOnceAndStayAway) {
    SellNoAdverts();
    store().replies = {{Answer::Buy, 0.5}, {Answer::Buy, 0.5}};
    OpenShopAt("\"No adverts/Block/Banner/Buy\"");
    Play(R"(
        hammer "No adverts/Block/Banner/Buy" 2
        expect-count NoAdsCard 1
        tap NoAdsCard/Window/Close
        expect-not NoAdsCard
        tap "No adverts/Block/Banner/Buy"
        wait 0.3
        hammer NoAdsCard/Window/Content/Buy 5
        wait 1
        expect-token NoAdsTokenId 1
        expect-not "No adverts/Block"
        scroll-to "Starter pack/Block/Banner/Buy"
        hammer "Starter pack/Block/Banner/Buy" 5
        wait 0.8
    )");
    // With 100 gems at the start, at least 200 must have come from what was bought.
    EXPECT_GE(gems(), 300);
    EXPECT_LT(gems(), 350);  // Its cases hold a few more.
    EXPECT_TRUE(store().replies.empty());
    // This text would mean that a repeated tap got through while a purchase was still running.
    EXPECT_THAT(log, testing::Not(testing::HasSubstr("AnotherPurchaseRuns")));
}

// ---- gems and coins

TEST_F(ShopScreenTest, FiveTapsOpenOneConfirmationAndBuyOnePack) {
    OpenShopAt("Coins250/Buy");
    Play(R"(
        hammer Coins250/Buy 2
        wait 0.3
        expect-count ConfirmPurchaseScreen 1
        expect-text Stage/Amount x250
        expect-text Confirm/Price/Amount 20
        expect-sprite Stage/Icon shop/coins_1
        hammer Confirm 5
        wait-gone ConfirmPurchaseScreen
        expect-item HardCurrencyId 80
        expect-item SoftCurrencyId 1250
        wait-for Coins850/Buy
        tap Coins850/Buy
        wait 0.3
        tap Confirm
        expect-item HardCurrencyId 20
    )");
}

// The case refuses at once, while the coin pack refuses only after its confirmation. Neither may
// touch the 249 coins or the 100 gems.
TEST_F(ShopScreenTest, TooLittleMoneyShowsTheLabelAndTakesNothing) {
    Give(Constants::SoftCurrencyId, 249);
    OpenShopAt("Wooden/Buy");
    Play(R"(
        tap Wooden/Buy
        wait-shown "Not enough currency" 1
        wait-gone "Not enough currency"
        scroll-to Coins3000/Buy
        tap Coins3000/Buy
        wait 0.3
        tap Confirm
        wait-shown "Not enough currency" 1
        expect-item HardCurrencyId 100
        expect-item SoftCurrencyId 249
    )");
}

// ---- cases

TEST_F(ShopScreenTest, FiveTapsBuyOneCase) {
    OpenShopAt("Wooden/Buy");
    // The handler below writes to this by reference, so it is declared first and outlives the
    // subscription object.
    int purchases = 0;
    const auto counting = Get<OffersManager>().OnOfferExecuted.Subscribe([&](const OfferData&) { ++purchases; });
    // Slow loading keeps the case from opening at once, which leaves room for the extra taps to
    // land.
    Play("slow-loads 5\n hammer Wooden/Buy 5\n wait-shown OpenCase");
    EXPECT_EQ(purchases, 1);
}

// The key is given while the gift is still there, and the gift must win. Once the token marks the
// gift as used, the picture follows the number of keys while the shop stays open.
TEST_F(ShopScreenTest, ACaseShowsTheGiftBeforeTheKeyAndTheKeyBeforeItsPrice) {
    const auto expectIron = [&](const std::string& sprite) { Play("expect-sprite Iron/Open/Picture/Image " + sprite); };
    OpenShopAt("Iron/Buy");
    Give(Constants::SilverKey, 1);
    expectIron("shop/case_gift");
    Play("expect-text Iron/Buy/Text Free\n expect-not Iron/Buy/Price");
    Get<TokensManager>().RegisterToken(Constants::OpenRareBoosterTokenId);
    Give(Constants::SilverKey, 0);
    expectIron("cases/rare_closed");
    Give(Constants::SilverKey, 1);
    expectIron("shop/case_silver_key");
    Play(
        "expect-not Iron/Buy/Text\n tap Iron/Open\n wait 0.4\n tap SilverBustersScreen/Window/Content/Price/Buy\n"
        "wait-shown OpenCase\n wait-gone SilverBustersScreen\n expect-item SilverKey 0");
    // Paying with the key must cost no gems. The case may add some, hence no exact number.
    EXPECT_GE(gems(), 100);
}

// ---- videos

TEST_F(ShopScreenTest, OnlyAWatchedVideoPaysAndCounts) {
    OpenShopAt("FreeGems/Buy");
    adverts().replies = {{.isWatched = false, .seconds = 0.5}, {.isWatched = true, .seconds = 0.5}};
    Play(
        "tap FreeGems/Buy\n wait 2\n expect-item HardCurrencyId 100\n expect-text FreeGems/Price/Uses 3/3\n"
        "hammer FreeGems/Buy 5\n wait 2\n expect-item HardCurrencyId 103\n expect-text FreeGems/Price/Uses 2/3\n"
        "expect-not KitWindow\n expect-not \"Not enough currency\"");

    // Each change of availability is given 3.1 seconds to reach the card.
    adverts().isRewardedLoaded = false;
    Play(
        "wait 3.1\n expect \"FreeGems/No video\"\n expect-not FreeGems/Buy\n expect FreeGems/Price/Searching\n"
        "expect-not FreeGems/Price/Ready");
    // Both replies are used up by now, so this video waits in a kit window for an answer. The kill
    // comes before one is given, so the totals must stay at 103 gems and one claim.
    adverts().isRewardedLoaded = true;
    Play(
        "wait 3.1\n expect FreeGems/Price/Ready\n tap FreeGems/Buy\n wait-for "
        "KitWindow/Popup/Window/Content/Answers/Yes");

    KillAndReturn();  // The video was over, but not closed.
    EXPECT_EQ(gems(), 103);
    EXPECT_EQ(Get<DailyOffersManager>().AdsGemClaimed(), 1);
}

// Both payments are started before the video ends. Only the first may succeed, and only its own
// daily counter may rise.
TEST_F(ShopScreenTest, ASecondPaymentIsNotPaidByTheSameVideo) {
    auto& handler = Get<RewardedAdPriceHandler>();
    adverts().replies = {{.seconds = 1}};
    const Task<bool> first = handler.TryPurchase(GetOffer("FreeGems")->Price(), {});
    const Task<bool> second = handler.TryPurchase(GetOffer("FreeBricks")->Price(), {});
    Pass(2);
    EXPECT_TRUE(first.GetResult());
    EXPECT_FALSE(second.GetResult());
    EXPECT_EQ(Get<DailyOffersManager>().GetAdsClaimed("shop_free_gems"), 1);
    EXPECT_EQ(Get<DailyOffersManager>().GetAdsClaimed("shop_free_bricks"), 0);

    adverts().isRewardedLoaded = false;
    // The result is read without letting time pass, so without a loaded video the refusal must
    // come immediately.
    EXPECT_FALSE(handler.TryPurchase(GetOffer("FreeGems")->Price(), {}).GetResult());
}

// ---- sections that come and go

TEST_F(ShopScreenTest, BricksAreSoldOnlyWithTheWalls) {
    WallFeatureData::Current().wallEnabled = false;
    OpenShopAt("Coins250/Buy");
    Play("expect-count Bricks100 0\n tap ButtonsPanel/Home\n wait 0.2");
    application->container->GetOrRegister<WallFeatureData>().wallEnabled = true;
    OpenShopAt("Bricks100/Buy");
    const int before = Count(Constants::BricksCurrencyId);
    Play("tap Bricks100/Buy\n wait-for Confirm\n tap Confirm");
    EXPECT_EQ(Count(Constants::BricksCurrencyId) - before, 100);
}

// The deferred purchase gives the button back at first. The approval then registers the token and
// removes the offer, and with it the carousel, as nothing else is in it.
TEST_F(ShopScreenTest, AnOfferOfTheCarouselThatIsApprovedLaterGoes) {
    LetRunOut("RareShotgun");
    store().replies = {{Answer::Defer}};
    Play("tap ButtonsPanel/Shop\n wait 0.2\n tap Content/RareShotgun/Buy\n wait-for Content/RareShotgun/Buy");
    store().ApproveDeferred();
    Play("wait 0.5\n expect-token RareShotgunBought 1\n expect-count Carousel 0");
}

// The levels add up over the rounds. Kestrel alone removes neither pack, Doorbell then removes the
// shotgun pack, and Longwatch the rifle pack: a pack stays while any of its cards can still grow.
TEST_F(ShopScreenTest, WeaponPacksGoWhenAllTheirCardsAreAtTheirLastLevel) {
    LetRunOut("RareShotgun");
    LetRunOut("CowboyWeapon");
    for (const auto& [card, shotguns, rifles] :
         {std::tuple("Kestrel", 1, 1), {"Doorbell", 0, 1}, {"Longwatch", 0, 0}}) {
        const int32_t key = UID::FromName(card).Id();
        Get<UpgradeManager>().AddUpgradeLevel(key, Get<UpgradeManager>().GetMaxUpgradeLevel(key));
        Play(
            Format("tap ButtonsPanel/Shop\n wait 0.2\n expect-count Carousel/Content/RareShotgun {0}\n"
                   "expect-count Carousel/Content/CowboyWeapon {1}\n tap ButtonsPanel/Home\n wait 0.2",
                   shotguns, rifles));
    }
}

TEST_F(ShopScreenTest, NobodyPaysForACaseWhoseCardsAreAllAtTheirLastLevel) {
    ExpectError("No more candidates to drop");  // The free case brings only coins.
    for (const auto& item : Content::Load<ItemsConfig>("configs/items").Datas()) {
        const auto* key = item->GetAttribute<StaticsTag, UpgradeKeyAttribute>();
        // Items without an upgrade key have no level to raise, and legendary cards are left alone
        // so that the cases holding them still have something to sell.
        if (!key || item->ContainAttribute<StaticsTag, LegendaryRarityAttribute>()) continue;
        Get<UpgradeManager>().AddUpgradeLevel(key->Value(), Get<UpgradeManager>().GetMaxUpgradeLevel(key->Value()));
    }
    OpenShopAt("Golden/Buy");
    Play(
        "expect-text Iron/Buy Free\n expect-text Wooden/Complete Fully upgraded\n expect-not Wooden/Buy\n expect "
        "Legendary/Buy");
    // The gift of the Iron case can still be opened, but afterwards this case is no longer for
    // sale either.
    Play("tap Iron/Buy\n wait-shown OpenCase 3\n tap-through\n wait 1.5\n expect-not Iron/Buy\n expect Golden/Buy");
}

TEST_F(ShopScreenTest, OffersThatRanOutStandInACarouselUntilTheyAreBought) {
    OpenShopAt("Wooden/Buy");
    Play("expect-count Carousel 0\n tap ButtonsPanel/Home\n wait 0.2");
    LetRunOut("RareShotgun");
    LetRunOut("EpicRocket");
    LetRunOut("CowboyWeapon");
    // Overrides the timer set by LetRunOut: an offer that is still running does not belong in the
    // carousel, so two of the three remain.
    Get<TimerManager>().SetTimer(UID::FromName("EpicRocketTimer"), TimeSpan::FromHours(1));
    Play("tap ButtonsPanel/Shop\n wait 0.2\n expect-count Carousel/Content/EpicRocket 0");

    auto& carousel = Find<ShopOffersSwipeController>();
    // Each drag starts from the index the previous one left. Moving 40 to the left is too short
    // and stays at 0, and dragging right on the first card stays too. Moving 60 to the left goes
    // to 1, and a long drag past the last card stays at 1.
    for (const auto& [from, to, index] : {std::tuple(300, 260, 0), {200, 400, 0}, {300, 240, 1}, {400, 100, 1}}) {
        Play(Format("drag {0} 260 {1} 260 0.2\n wait 0.5", from, to));
        EXPECT_EQ(carousel.CurrentIndex(), index) << from << " to " << to;
    }

    store().replies = {{Answer::Buy, 0.5}, {Answer::Buy, 0.5}};
    Play("hammer Content/CowboyWeapon/Buy 5\n wait 1.5\n expect-item Kestrel 30\n expect-token CowboyWeaponBought 1");
    // One offer is left after the purchase, so there is nothing to swipe to. Buying that one
    // removes the carousel, also on the next visit.
    EXPECT_FALSE(carousel.CanSwipe());
    Play(
        "wait-for Content/RareShotgun/Buy\n tap Content/RareShotgun/Buy\n wait 1.5\n expect-count Carousel 0\n"
        "tap ButtonsPanel/Home\n wait 0.2\n tap ButtonsPanel/Shop\n wait 0.2\n expect-count Carousel 0");
}

}  // namespace game
