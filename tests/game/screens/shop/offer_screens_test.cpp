/*
 * Plays offers from their button or screen through the purchase to the goods, against a test store
 * whose answers each test lays down beforehand in replies. Timers bring most of the buttons, the
 * store accepts, declines, defers or answers late, and the tests then compare coins, cards and
 * execution requests with what they were before. Restarts and kills between purchase and delivery
 * check that what the player was promised is kept in the saves. The rest covers the black market,
 * the views that show rewards and prices, and the consistency of the offers in the config.
 */
#include "game/screens/shop/offers/offer_screens.h"

#include <gmock/gmock.h>

#include "engine/base/format.h"
#include "engine/content/content.h"
#include "engine/scene/scenes.h"
#include "engine/ui/groups.h"
#include "engine/ui/label.h"
#include "engine/ui/ui.h"
#include "game/items/counters/currency_animations_controller.h"
#include "game/progression/upgrades/upgrade_manager.h"
#include "game/screens/cards/previews/offer_reward_previews.h"
#include "game/screens/shop/offers/expandable_offer_views_factory.h"
#include "game/screens/shop/offers/offer_buttons.h"
#include "game/screens/shop/views/price_views.h"
#include "game/screens/shop/views/reward_views.h"
#include "game/services/factories/factories_manager.h"
#include "game/services/scene_data/data_manager.h"
#include "game/services/timers/timer_manager.h"
#include "game/shop/adverts/advertisement_manager.h"
#include "game/shop/offers/offer_attributes.h"
#include "game/ui/widgets/centered_grid_layout.h"
#include "tests/game/authored.h"
#include "tests/game/screens/shop/shop_test.h"

namespace game {

using Answer = TestStore::Answer;
using testing::ElementsAre;

struct OfferScreensTest : ShopTest {
    static constexpr int32_t Kestrel = UID::Hash("Kestrel"), Longhorn = UID::Hash("Longhorn"),
                             Longwatch = UID::Hash("Longwatch");

    void StartTimer(const std::string& offer, TimeSpan time) {
        // The timer's id is the name of the button with "Timer" behind it, so one string serves
        // both here and in the scripts: "QuickBoost" starts QuickBoostTimer and is tapped as
        // Offers/QuickBoost.
        Get<TimerManager>().StartTimer(UID::FromName(offer + "Timer"), time);
    }
    void Wear(int32_t rifle) {
        // The rifle has to be owned before it can be worn. This adds a card on each call, so a
        // test that compares counts must read them after Wear.
        Give(rifle, 1);
        Get<EquipmentsManager>().EquipItem(TypeOf<MainWeaponAttribute>(), rifle);
    }
    static std::vector<std::string> GetTexts(const SceneObject& parent) {
        std::vector<std::string> texts;
        // The texts come in the order of the search through the children, and the tests with
        // ElementsAre rely on it.
        for (const Label* label : parent.GetComponentsInChildren<Label>()) texts.push_back(label->GetText());
        return texts;
    }
    SceneObject& Spawn(const std::string& name) {
        return SceneObject::Instantiate(Content::Load<SceneObject>(name),
                                        &ui().GetUiContainer(UiLayers::Popups)->GetObject());
    }
};

// ---- the buttons of the home screen

TEST(TimedOfferButtonTest, WritesTheTimeShortlyAndNeverBelowZero) {
    // Smaller parts are dropped and not rounded: 7530 s are 2 h 5 min 30 s and give "2h 5m", and
    // 3599 s stay "59m". Hours are not turned into days.
    for (const auto& [seconds, text] :
         {std::pair(7530, "2h 5m"), {26 * 3600, "26h 0m"}, {3599, "59m"}, {45, "0m"}, {-70, "0m"}})
        EXPECT_EQ(TimedOfferButton::ToShortString(TimeSpan::FromSeconds(seconds)), text);
}

TEST_F(OfferScreensTest, TimedButtonsComeWithTheirTimersAndOnlyTheBoostOutstaysIt) {
    Play("expect-not Offers/QuickBoost\n expect-not Offers/RareShotgun");
    // The extra half minute keeps the text at 1h 30m while the script gets to reading it.
    StartTimer("QuickBoost", TimeSpan::FromMinutes(90.5));
    StartTimer("RareShotgun", TimeSpan::FromMinutes(90.5));
    Play(
        "expect-text Offers/RareShotgun/Pill/Text 1h 30m\n calendar 2 hours\n wait 1.1\n"
        "expect-not Offers/RareShotgun\n expect-text Offers/QuickBoost/Pill/Text 0m");
}

TEST_F(OfferScreensTest, ABoostGoesWhenTheRifleOfThePlayerReachesItsLastLevel) {
    StartTimer("QuickBoost", TimeSpan::FromHours(1));
    Play("wait 1.1\n expect Offers/QuickBoost");
    // Adds as many levels as there are at most, which reaches the last one from any level. After
    // the restart the button must stay away although its timer still has time left.
    Get<UpgradeManager>().AddUpgradeLevel(Kestrel, Get<UpgradeManager>().GetMaxUpgradeLevel(Kestrel));
    Play("wait 1.1\n expect-not Offers/QuickBoost");
    Restart();
    Play("tap-through\n expect-not Offers/QuickBoost");
}

TEST_F(OfferScreensTest, EachButtonsScreenSellsOnceAfterARefusalAndThenTheButtonGoes) {
    // The pack without adverts has no timer; this event brings it. Its popup is closed first, so
    // that it does not lie over the buttons in the loop.
    Get<AdvertisementManager>().OnNoAdsCounterSatisfy.Raise();
    Play("wait-for NoAdsPurchaseScreen/Window/Close\n tap NoAdsPurchaseScreen/Window/Close\n wait 2\n wait-for-menu");
    struct Case {
        std::string button, screen;
        int coins;
    };
    for (const auto& [button, screen, gained] : {
             Case{"QuickBoost", "QuickBoostOfferScreen", 1000},
             Case{"EpicBoost", "EpicBoostOfferScreen", 2500},
             Case{"RareShotgun", "OfferScreen", 800},
             Case{"CowboyWeapon", "OfferScreen", 800},
             Case{"NoAds", "NoAdsPurchaseScreen", 3000},
         }) {
        SCOPED_TRACE(button);
        if (button != "NoAds") StartTimer(button, TimeSpan::FromHours(1));
        const int before = coins(), requests = Get<OffersManager>().CountExecutionRequests();
        // The first purchase is declined and the second goes through, each after 0.3 s, which
        // leaves time for further taps while the answer is pending.
        store().replies = {{Answer::Decline, 0.3}, {Answer::Buy, 0.3}};
        const std::string buy = screen + "/Window/Content/Price/Buy";
        Play("wait-for Offers/" + button + "\n tap Offers/" + button + "\n wait-for " + buy + "\n hammer " + buy +
             " 5\n" + "expect-blocked " + buy + "\n wait-for " + buy + "\n hammer " + buy + " 22\n wait-gone " +
             screen + "\n expect-not Offers/" + button);
        EXPECT_EQ(coins() - before, gained);
        // 27 taps, but two requests: one for each answer. Taps during a pending purchase must not
        // start another.
        EXPECT_EQ(Get<OffersManager>().CountExecutionRequests() - requests, 2);
    }
    // Buying the boost ends its timer early, though an hour was set.
    EXPECT_FALSE(Get<TimerManager>().IsTimerActive(UID::FromName("QuickBoostTimer")));
    Play("expect-token QuickBoostTokenId 1\n expect-token RareShotgunBought 1");
}

TEST_F(OfferScreensTest, ATimedOfferThatArrivesAfterARestartPaysOnceAndItsButtonGoes) {
    for (const auto& [button, gained] : {std::pair<std::string, int>("QuickBoost", 1000), {"RareShotgun", 800}}) {
        SCOPED_TRACE(button);
        StartTimer(button, TimeSpan::FromHours(1));
        Restart();
        Play("tap-through");
        const int before = coins();
        // With this reply the goods do not arrive in this session, as the ASSERT below makes sure;
        // they have to be paid after the next start.
        store().replies = {{Answer::Buy, 0, 0}};
        Play("tap Offers/" + button + "\n wait 0.4\n tap Price/Buy\n wait 0.2");
        ASSERT_EQ(coins(), before);
        KillAndRestart();
        Play("tap-through\n expect-not Offers/" + button);
        // Compared with the coins from before the purchase, so a second payment on arrival would
        // show as twice the gain.
        EXPECT_EQ(coins() - before, gained);
    }
}

TEST_F(OfferScreensTest, ABoostThatIsApprovedLaterHoldsTheRifleThatWasShown) {
    const auto countTokens = [this] { return Get<TokensManager>().GetTokenAmount(UID::FromName("QuickBoostTokenId")); };
    // Each row gives the rifle worn at the purchase, the one the boost then shows, and the one
    // worn when it is approved. In the second row Longwatch is worn but Kestrel shown, so the
    // cards must follow the screen and not the equipment.
    for (const auto& [wornFirst, shown, wornLater] :
         {std::tuple(Longhorn, Longhorn, Kestrel), {Longwatch, Kestrel, Longhorn}}) {
        Wear(wornFirst);
        store().replies = {{Answer::Defer}};
        Play("open QuickBoostOfferScreen\n wait 0.4\n tap Price/Buy\n wait 0.2");
        Wear(wornLater);
        // The restart drops what was held in memory, so the rifle that was shown has to come back
        // from the saves.
        Restart();
        WaitForMenu();
        // Read after Wear, which itself gave a card of the later rifle.
        const int cards = Count(shown), others = Count(wornLater), before = coins(), tokens = countTokens();
        store().ApproveDeferred();
        Pass(0.1);
        EXPECT_EQ(Count(shown) - cards, 20);
        EXPECT_EQ(Count(wornLater), others);
        EXPECT_EQ(coins() - before, 1000);
        EXPECT_EQ(countTokens() - tokens, 1);
    }
}

TEST_F(OfferScreensTest, AnOfferThatIsApprovedWhileItIsOpenGoes) {
    for (const auto& [offer, screen] : {std::pair<std::string, std::string>("RareShotgunOfferId", "OfferScreen"),
                                        {"StarterPackOfferId", "StarterPackOfferScreen"}}) {
        store().replies = {{Answer::Defer}};
        // The last wait-for shows that a deferred purchase leaves the screen open and its button
        // back in place. The approval then has to close the screen by itself.
        Play("open " + screen + " " + offer + "\n wait-for Price/Buy\n tap Price/Buy\n wait-for Price/Buy");
        store().ApproveDeferred();
        Play("wait-gone " + screen + "\n expect-not KitWindow");
        EXPECT_TRUE(Get<OffersManager>().CheckExecution(GetOffer(offer)->Id()));
    }
}

TEST_F(OfferScreensTest, ABoughtOfferDoesNotReturnWhenTheClockIsSetBack) {
    StartTimer("RareShotgun", TimeSpan::FromHours(1));
    store().replies = {{Answer::Buy}};
    Play("tap Offers/RareShotgun\n wait 0.4\n tap Price/Buy\n wait-gone OfferScreen\n calendar -2 hours");
    Restart();
    // With the clock two hours back, the timer of one hour runs again. This makes sure of it, so
    // that the missing button below is due to the purchase and not to a timer that is over.
    ASSERT_TRUE(Get<TimerManager>().IsTimerActive(UID::FromName("RareShotgunTimer")));
    Play("tap-through\n expect-not Offers/RareShotgun");
}

TEST_F(OfferScreensTest, ALateAnswerOfTheStoreLeavesTheNextOfferOpen) {
    // The answer takes 1 s, by which time its screen is closed and another offer stands in a
    // screen of the same class. That one must stay open, while the 800 coins of the first are
    // still paid.
    store().replies = {{Answer::Buy, 1}};
    const int before = coins();
    Play(R"(
        open OfferScreen CowboyWeaponOfferId
        wait 0.5
        tap Price/Buy
        tap OfferScreen/Window/Close
        wait-gone OfferScreen
        open OfferScreen RareShotgunOfferId
        wait 3
        wait-for Price/Buy
    )");
    EXPECT_EQ(coins() - before, 800);
}

TEST_F(OfferScreensTest, AClickThatAListenerHasExecutedIsNotExecutedByTheCardAgain) {
    Play("open QuickBoostOfferScreen\n wait 0.4");
    auto& card =
        *ui().GetUiElement<QuickBoostOfferScreen>()->GetObject().GetComponentInChildren<SimpleOfferContainer>();
    // The listener executes the offer before the card gets its turn. The card has to notice this,
    // or the one tap would make two requests.
    const auto listening = card.OnOfferConfirmed.Subscribe(
        [&](OfferData& offer, Transform&) { Get<OffersManager>().TryExecute(&offer).Forget(); });
    store().replies = {{Answer::Cancel}};
    Play("tap Price/Buy");
    EXPECT_EQ(Get<OffersManager>().CountExecutionRequests(), 1);
}

TEST_F(OfferScreensTest, TheStarterPacksButtonStaysUntilItIsBought) {
    store().replies = {{Answer::Buy}};
    Play(
        "tap Offers/StarterPack\n wait 0.4\n expect-text Goods/Cases/Amount 2\n tap Price/Buy\n wait 0.2\n"
        "expect-count Offers/StarterPack 0");
    // The bought pack must stay away after a kill as well, and its cases are opened on the way
    // into the menu.
    KillAndRestart();
    Play("wait-shown OpenCase\n expect-count Offers/StarterPack 0");
    EXPECT_GE(Count(Kestrel), 5);
}

TEST_F(OfferScreensTest, AnOfferComesWhenTheCoinsOfTheCaseBeforeItHaveLanded) {
    auto& flyIns = *Get<DataManager>().GetData<CurrencyAnimationsController>(CurrencyAnimationsController::DataID);
    for (const std::string screen :
         {"OfferScreen", "StarterPackOfferScreen", "QuickBoostOfferScreen", "NoAdsPurchaseScreen"}) {
        SCOPED_TRACE(screen);
        const std::string open = "open " + screen + (screen == "OfferScreen" ? " CowboyWeaponOfferId" : ""),
                          close = "wait-for " + screen + "/Window/Close\n tap " + screen +
                                  "/Window/Close\n wait-gone " + screen;
        // Sets coins flying before the screen is opened, as a case does that was opened just
        // before.
        flyIns.Animate(Constants::SoftCurrencyId, 10,
                       application->scenes->FindObject("Home/Safe/Play")->GetTransform());
        Play(open + "\n wait 0.5");
        // Looked at again after the screen was closed and reopened, so this relies on the same
        // object being used for both.
        const AlphaGroup& look = *application->scenes->FindObject(screen)->GetComponent<AlphaGroup>();
        // Meanwhile the player taps what he sees, and the price appears under his finger.
        const auto& price = static_cast<const RectTransform&>(
            application->scenes->FindObject(screen + "/Window/Content/Price")->GetTransform());
        // The place is worked out once, while the screen is still invisible, so the taps below go
        // where the price will be and not where it is seen.
        const vec2 finger = price.LocalToScreen(price.GetRect().GetCenter());
        // Screen points count y from the bottom and tap-at from the top, hence the subtraction.
        const std::string tap = Format("tap-at {0} {1}\n wait 0.2", finger.x, application->screen.size.y - finger.y);
        // While coins are in the air the screen exists but is fully transparent, and taps on it
        // must have no effect.
        while (flyIns.IsAnimate()) {
            EXPECT_EQ(look.GetAlpha(), 0);
            Play(tap);
        }
        // Five taps, 0.2 s apart, go on for a second after the screen has appeared, and none may
        // reach the purchase. A player who was already tapping must not buy by accident.
        for (int i = 0; i < 5; ++i) Play(tap + "\n expect-not Answers/Yes");
        EXPECT_EQ(look.GetAlpha(), 1);
        // After a pause of 0.4 s without taps, the same tap does open the question of the
        // purchase, so the guard ends once the finger rests.
        Play("wait 0.4\n" + tap + "\n wait-for Answers/No\n tap Answers/No");
        // Opened again with no coins in the air, the screen must be visible within 0.2 s.
        Play(close + "\n" + open + "\n wait 0.2");
        EXPECT_EQ(look.GetAlpha(), 1);
        Play(close);
    }
}

// ---- the black market

TEST_F(OfferScreensTest, TheBlackMarketSellsExactlyTheTwoPicksAndThenRests) {
    Play("expect-not Offers/BlackMarket\n tap ButtonsPanel/Shop\n wait 0.2");
    Wear(Longwatch);
    store().replies = {{Answer::Decline, 0.3}, {Answer::Buy, 0.3}};
    // A second pick in a slot replaces the first: boots give way to the rifle and the count stays
    // 1/2, coins give way to gems. The price is locked until both slots are filled. After the
    // refusal nothing has been paid yet; after the purchase Longwatch goes from 1 to 11 and gems
    // from 100 to 250, while boots and coins, picked and then replaced, stay as they were.
    Play(R"(
        tap ButtonsPanel/Home
        wait 0.2
        tap Offers/BlackMarket
        wait 0.4
        tap Slots/Item
        expect-not Cards/Shotgun
        tap Cards/Boots
        tap Slots/Item
        tap Cards/Rifle
        expect-text Count 1/2 selected
        expect-state Price/Buy Lock
        tap Price/Buy
        wait-for Slots/Currency
        tap Slots/Currency
        tap Cards/Coins
        wait-for Slots/Currency
        tap Slots/Currency
        tap Cards/Gems
        expect-text Count 2/2 selected
        hammer Price/Buy 5
        expect-blocked Price/Buy
        wait-for Price/Buy
        expect-item Longwatch 1
        hammer Price/Buy 22
        wait-gone BlackMarketScreen
        expect-item Longwatch 11
        expect-item OldBoots 1
        expect-item HardCurrencyId 250
        expect-item SoftCurrencyId 1000
        expect-not Offers/BlackMarket
        expect-not KitWindow
    )");
    EXPECT_EQ(Get<OffersManager>().CountExecutionRequests(), 2);
    // 49 hours are enough for the rest to end. The market must then come back with empty slots and
    // not with the picks of the last deal.
    Play(R"(
        calendar 49 hours
        wait-for-menu
        tap ButtonsPanel/Shop
        wait 0.2
        tap ButtonsPanel/Home
        wait 0.2
        tap Offers/BlackMarket
        wait 0.4
        expect-text Count 0/2 selected
        expect-state Price/Buy Lock
        expect-not Slots/Item/Pick
    )");
}

TEST_F(OfferScreensTest, TheBlackMarketHasNoCardsOfWhatIsAtItsLastLevel) {
    constexpr int32_t OldBoots = UID::Hash("OldBoots");
    // Boots at their last level have no use for more cards, so they are left out, while the pants
    // beside them stay.
    Get<UpgradeManager>().AddUpgradeLevel(OldBoots, Get<UpgradeManager>().GetMaxUpgradeLevel(OldBoots));
    Play(R"(
        open BlackMarketScreen
        wait 0.4
        tap Slots/Item
        expect Cards/Pants
        expect-not Cards/Boots
    )");
}

TEST_F(OfferScreensTest, ADealThatArrivesAfterARestartPaysItsPicksAndStartsTheCooldown) {
    Wear(Longwatch);
    Restart();
    WaitForMenu();
    // As with the timed offers, the goods are held back past the kill, so the picks have to be
    // read from the saves on the next start.
    store().replies = {{Answer::Buy, 0, 0}};
    Play(
        "tap Offers/BlackMarket\n wait 0.4\n tap Slots/Item\n tap Cards/Rifle\n wait-for Slots/Currency\n"
        "tap Slots/Currency\n tap Cards/Coins\n tap Price/Buy\n wait 0.2");
    KillAndReturn();
    // 10 cards on top of the one from Wear and 2500 coins on top of 1000. The gems, which were not
    // picked, stay at 100.
    Play(
        "expect-item Longwatch 11\n expect-item SoftCurrencyId 3500\n expect-item HardCurrencyId 100\n"
        "expect-not Offers/BlackMarket");
}

TEST_F(OfferScreensTest, TheMarketsInfoListsEachChoiceOnceHoweverOftenItOpens) {
    // Slow loads let the tiles of one opening still be on their way when the panel is closed and
    // opened again. Late ones must not be added to the new list, which would raise the counts
    // above 4 and 2.
    Play("open BlackMarketScreen\n wait 0.4\n slow-loads 8");
    for (int time = 0; time < 3; ++time)
        Play("tap Stage/Info\n wait-for \"Info panel/Window/Close\"\n tap \"Info panel/Window/Close\"");
    Play("tap Stage/Info\n wait 1\n expect-count Cards/Tile 4\n expect-count Money/Tile 2");
}

// ---- views

TEST_F(OfferScreensTest, ARewardsCardsAndWeaponsStandInTheirOrderAndReplaceTheEarlierOnes) {
    Play("open OfferScreen EpicRocketOfferId\n wait 0.2\n expect-not Stage/Dots");
    const SceneObject& screen = ui().GetUiElement<OfferScreen>()->GetObject();
    auto& view = *screen.GetComponentInChildren<OffersComplexRewardView>();
    constexpr int32_t Woodpecker = UID::Hash("Woodpecker"), Doorbell = UID::Hash("Doorbell");
    // The rewards are handed over out of order, and each amount is the place where its card is
    // expected: Woodpecker 1, Doorbell 2, Longwatch 3, then coins 4 and gems 5. Exactly five texts
    // also show that the cards of the offer opened before are gone.
    view.Initialize(Make<ComplexReward>(std::vector<std::shared_ptr<IReward>>{
        Make<ItemReward>(Constants::HardCurrencyId, 5), Make<ItemReward>(Constants::SoftCurrencyId, 4),
        Make<ItemReward>(Woodpecker, 1), Make<ItemReward>(Doorbell, 2), Make<ItemReward>(Longwatch, 3)}));
    EXPECT_THAT(GetTexts(view.GetObject()), ElementsAre("1", "2", "3", "4", "5"));
    // The preview lies outside the view and still follows it, but in an order of its own, with
    // Longwatch first.
    EXPECT_THAT(screen.GetComponentInChildren<OfferRewardPreview>()->Weapons(),
                ElementsAre(Longwatch, Woodpecker, Doorbell));
    Play(
        "wait 2\n expect-text Caption/Name Longwatch\n wait 2\n expect-text Caption/Name Woodpecker\n"
        "expect Dots/Second/Active\n expect-not Dots/First/Active");
}

TEST_F(OfferScreensTest, ThePackWithoutAdvertsNamesNoPriceButThatOfTheStore) {
    Play("open NoAdsPurchaseScreen\n wait 0.5\n expect-text NoAdsPurchaseScreen/Window/Content/Price $9.99");
}

TEST_F(OfferScreensTest, AWeaponThatIsSwipedWhileItComesInStillGetsItsNameAndPower) {
    // The swipe comes while Longwatch is still coming in. Name and power have to change together,
    // from Longwatch and 45 to Kestrel and 30, and not stay with the weapon that was interrupted.
    Play(R"(
        open OfferScreen CowboyWeaponOfferId
        wait 3.2
        expect-text Caption/Name Longwatch
        expect-text Stage/Power/Amount 45
        drag 200 400 330 400 0.3
        wait 1
        expect-text Caption/Name Kestrel
        expect-text Stage/Power/Amount 30
    )");
}

TEST_F(OfferScreensTest, ThePriceOfAnObjectShowsOneLineForEachItemAndFollowsAdditions) {
    auto& prices = *Spawn("screens/shop/prices/interplay").GetComponent<InterplayPricesContainer>();
    const auto price = Make<ComplexPrice>(std::vector<std::shared_ptr<IPrice>>{
        Make<ItemPrice>(Constants::HardCurrencyId, 150), Make<ItemPrice>(Kestrel, 10)});
    // Initialized twice on purpose: the second call has to replace the lines, or there would be
    // four.
    for (int time = 0; time < 2; ++time)
        prices.Initialize(DataRef::Box(InterplayPriceData{&Get<InventoriesManager>(), price}));
    // Given after Initialize, so "3 / 10" appears only if the lines follow the inventory. The gem
    // line reads 100 / 150, what the player has before what it costs.
    Give(Kestrel, 3);
    EXPECT_THAT(GetTexts(prices.GetObject()), ElementsAre("100 / 150", "3 / 10"));
}

TEST_F(OfferScreensTest, TheFactoryFallsBackToTheCardOfABaseClass) {
    auto& factory = Get<FactoriesManager>().GetFactory<ExpandableOfferViewsFactory>();
    // Nothing is set up for this type or its bases yet, so the result is null. This miss must not
    // be remembered, as the same question has to succeed below.
    EXPECT_EQ(factory.Get(PremiumPackTypeAttribute(), UiLayers::Popups).GetResult(), nullptr);
    // Gives a view to the base class alone, so the card found next can only come through the
    // fallback.
    EXPECT_THAT(
        ReadAuthored(R"({ "_views": { "OfferTypeAttribute": { "_assetReference": "screens/shop/cards/coins" } } })",
                     factory),
        testing::IsEmpty());
    const AbstractOfferContainer* card = factory.Get(PremiumPackTypeAttribute(), UiLayers::Popups).GetResult();
    ASSERT_NE(card, nullptr);
    EXPECT_EQ(card->GetObject().GetParent(), &ui().GetUiContainer(UiLayers::Popups)->GetObject());
}

TEST_F(OfferScreensTest, TheCentredGridCentresItsShortLastRow) {
    RectTransform& grid = RectTransform::Create("Grid", ui().GetUiContainer(UiLayers::Popups)->GetObject());
    grid.SetSizeDelta({400, 400}).GetObject().AddComponent<CustomCenteredGridBottomLayout>();
    std::vector<RectTransform*> cells;
    for (int i = 0; i < 7; ++i) cells.push_back(&RectTransform::Create("Cell", grid.GetObject()));
    // The cells get their places in this update, so their corners must not be read earlier.
    Ui::Current().Update();
    const auto corner = [](const RectTransform& cell) { return cell.GetAnchoredPosition() + cell.GetRect().min; };
    // Cells of 100 with gaps of 10 make a full row of three 320 wide, which leaves 40 on either
    // side of the 400. The seventh cell is alone in its row and starts at (400 - 100) / 2 = 150.
    // Rows are 110 apart, hence -210 and -320.
    EXPECT_EQ(corner(*cells[3]), glm::vec2(40, -210));
    EXPECT_EQ(corner(*cells[6]), glm::vec2(150, -320));
}

// ---- the catalogue

TEST_F(OfferScreensTest, ADearerPackIsNeverTheWorseBuy) {
    const auto getWorth = [&](const char* name) {
        const OfferData& offer = *GetOffer(name);
        // Null if the offer is not paid with money; its price is then an amount of some item.
        // Worth is compared within one row of packs, so the two kinds of cost do not meet.
        const auto* money = Cast<InAppPrice>(offer.Price().get());
        const double cost =
            money ? store().GetPrice(money->AndroidInAppId()).price : Cast<ItemPrice>(offer.Price().get())->Amount();
        return Cast<ItemReward>(offer.Reward().get())->Amount() / cost;
    };
    // Each row runs from the smallest pack to the largest, and each pack must give strictly more
    // for its cost than the one before; an equal rate fails too.
    for (const auto& packs : {std::vector{"Gems80", "Gems220", "Gems500", "Gems1200", "Gems3500"},
                              {"Coins250", "Coins850", "Coins3000"},
                              {"Bricks100", "Bricks400", "Bricks1200"}})
        for (size_t i = 1; i < packs.size(); ++i) EXPECT_GT(getWorth(packs[i]), getWorth(packs[i - 1])) << packs[i];
}

// What the player was promised is stored under the product, so another offer with that product would be paid with it.
TEST_F(OfferScreensTest, TheBoostsAndTheBlackMarketHaveTheirProductsToThemselves) {
    // ElementsAre with a single offer fails both when the product is missing and when a second
    // offer shares it.
    for (const auto& [product, offer] : {std::pair("quick_boost", "QuickBoostOfferId"),
                                         {"epic_boost", "EpicBoostOfferId"},
                                         {"black_market", "BlackMarketOfferId"}})
        EXPECT_THAT(Content::Load<OffersConfig>("configs/offers").GetInAppOffers(product),
                    ElementsAre(GetOffer(offer)));
}

}  // namespace game
