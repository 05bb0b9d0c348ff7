/*
 * Asks the rules whether a boost or the black market may be offered, and which cards a boost
 * holds. The tests change the rifle in use, the timers, the tokens and the upgrade levels, then
 * question OffersManager again. Refusals are also checked by the reason in the log. The clock
 * moves forward only, so each wait is counted from a timer that was just started.
 */
#include "game/shop/offers/offer_rules.h"

#include <gmock/gmock.h>

#include "engine/base/clock.h"
#include "game/devtools/report/support_report_manager.h"
#include "game/services/timers/timer_manager.h"
#include "game/shop/offers/offers_manager.h"
#include "tests/game/economy_test.h"

namespace game {

struct OfferRulesTest : EconomyTest {
    // Each timer runs for one hour, and the black market adds a cooldown of one day.
    // QuickBoostOfferId also names the token HasElm, which blocks it. Its cards are the second
    // reward, after the currency. Gems has no tags, so no rule applies to it.
    std::shared_ptr<OffersConfig> offersConfig = Authored<OffersConfig>(R"({ "entries": {
        "QuickBoostOfferId": { "StaticsTag": { "TimerAttribute": { "_id": "Boost", "_duration": "01:00:00" },
                                               "TokenIdAttribute": "HasElm" },
                               "_reward": { "type": "ComplexReward", "_rewards": [
                                   { "type": "ItemReward", "_itemId": "HardCurrencyId", "_amountFormula": 1 },
                                   { "type": "ItemReward", "_itemId": "Oak", "_amountFormula": 8 } ] } },
        "EpicBoostOfferId": { "StaticsTag": { "TimerAttribute": { "_id": "EpicBoost", "_duration": "01:00:00" } },
                              "_reward": { "type": "ComplexReward", "_rewards": [
                                  { "type": "ItemReward", "_itemId": "Ash", "_amountFormula": 3 } ] } },
        "BlackMarketOfferId": { "StaticsTag": { "TimerAttribute": { "_id": "Market", "_duration": "01:00:00" },
                                                "CooldownAttribute": "1.00:00:00" } },
        "Gems": {} } })");

    // Oak has no rarity attribute, Elm is rare and Ash is epic. The tests rely on this difference
    // to decide which boost fits the rifle in use.
    OfferRulesTest() {
        ReadAuthored(R"({ "entries": {
            "Oak": { "StaticsTag": { "WeaponTypeAttribute": {}, "UpgradeKeyAttribute": "Oak" } },
            "Elm": { "StaticsTag": { "WeaponTypeAttribute": {}, "UpgradeKeyAttribute": "Elm", "RareRarityAttribute": {} } },
            "Ash": { "StaticsTag": { "WeaponTypeAttribute": {}, "UpgradeKeyAttribute": "Ash", "EpicRarityAttribute": {} } }
        } })",
                     *itemsConfig);
        AddAll<TimerManager, SupportReportManager, OfferRules>();
        Add<OffersManager>(*offersConfig);
        Start();
    }
    // Rifles from earlier calls stay in the inventory; the last one given is the main weapon.
    void Use(int32_t rifle) {
        Inventories().AddItem(rifle, 1, {});
        Get<EquipmentsManager>().EquipItem(TypeOf<MainWeaponAttribute>(), rifle);
    }
    // The offer's hour began so long ago.
    void ShowBefore(std::string_view timer, double hours) {
        // The timer starts at the present time and then the clock jumps, so with 13.1 hours the
        // offer's hour ended 12.1 hours ago. Calls can follow each other, since each one starts
        // the timer again.
        Get<TimerManager>().StartTimer(UID::Hash(timer), TimeSpan::FromHours(1));
        application->clock->SetUtcNow(application->clock->GetUtcNow() + TimeSpan::FromHours(hours));
    }
};

TEST_F(OfferRulesTest, QuickBoostsComeToWhoTheyHelpAndNotTooOften) {
    const OffersManager& rules = Get<OffersManager>();
    const auto quick = [&] { return rules.CanMakeAnOffer(Constants::QuickBoostOfferId); };
    const auto epic = [&] { return rules.CanMakeAnOffer(Constants::EpicBoostOfferId); };
    EXPECT_TRUE(rules.CanMakeAnOffer(UID::Hash("Gems")));
    EXPECT_TRUE(quick());
    EXPECT_FALSE(epic());
    EXPECT_THAT(log, testing::HasSubstr("reason=No epic rifle is equipped"));
    // The running timer is given as the reason although there is still no epic rifle.
    ShowBefore("EpicBoost", 0.5);
    EXPECT_FALSE(epic());
    EXPECT_THAT(log, testing::HasSubstr("reason=Epic offer timer is active"));
    // The boost comes back 12 hours after its hour has ended: 12.9 hours from the start is too
    // early, 13.1 is enough. At exactly 1 hour it is still refused.
    for (const auto& [hours, isAllowed] : {std::pair(0.5, false), {1., false}, {12.9, false}, {13.1, true}}) {
        ShowBefore("Boost", hours);
        EXPECT_EQ(quick(), isAllowed) << hours;
    }
    Get<TokensManager>().RegisterToken(UID::Hash("HasElm"));
    EXPECT_FALSE(quick());
    Use(Ash);
    EXPECT_TRUE(epic());
    // Thirty hours are well past the wait, so time isn't what refuses here; the token is still
    // registered.
    ShowBefore("Boost", 30);
    EXPECT_FALSE(quick());
}

TEST_F(OfferRulesTest, TheBlackMarketIsForThoseWhoHaveSomething) {
    const OffersManager& rules = Get<OffersManager>();
    const auto isOpen = [&] { return rules.CanBlackMarketOffer(Constants::BlackMarketOfferId); };
    EXPECT_FALSE(isOpen());
    Use(Ash);
    EXPECT_TRUE(isOpen());
    // One hour of the offer and one day of cooldown make 25 hours from the start, so 24.9 is too
    // early and 25.1 is not.
    for (const auto& [hours, isAllowed] : {std::pair(0.5, false), {24.9, false}, {25.1, true}}) {
        ShowBefore("Market", hours);
        EXPECT_EQ(isOpen(), isAllowed) << hours;
    }
}

TEST_F(OfferRulesTest, ABoostHasCardsOfTheRifleInUseWhenThatIsAsRare) {
    const OffersManager& offers = Get<OffersManager>();
    const OfferData& boost = *offers.GetOfferData(Constants::QuickBoostOfferId);
    // Without a rifle the authored reward itself is returned, not a copy.
    EXPECT_EQ(offers.GetOfferReward(&boost), boost.Reward());
    Use(Elm);
    const auto reward = Cast<ComplexReward>(offers.GetOfferReward(&boost));
    // Index 1 holds the cards, after the currency. Their item changes from Oak to Elm and the
    // amount of 8 stays.
    const auto& cards = static_cast<const ItemReward&>(*reward->Rewards()[1]);
    EXPECT_EQ(cards.ItemId().Id(), Elm);
    EXPECT_EQ(cards.Amount(), 8);
    EXPECT_EQ(offers.GetQuickBoostWeaponReward(&boost)->ItemId().Id(), Elm);
    // Ash is epic and doesn't fit this boost, so the authored cards of Oak are back.
    Use(Ash);
    EXPECT_EQ(offers.GetOfferReward(&boost), boost.Reward());
}

TEST_F(OfferRulesTest, NothingIsOfferedForCardsAtTheirLastLevel) {
    const OffersManager& rules = Get<OffersManager>();
    // Adds as many levels as the card can have, which is enough from any level it starts at.
    const auto complete = [&](int32_t card) {
        Get<UpgradeManager>().AddUpgradeLevel(card, Get<UpgradeManager>().GetMaxUpgradeLevel(card));
    };
    EXPECT_TRUE(rules.CanMakeAnOffer(Constants::QuickBoostOfferId));
    // No rifle is in use yet, so the boost holds the authored cards of Oak and goes when these are
    // complete.
    complete(Oak);
    EXPECT_FALSE(rules.CanMakeAnOffer(Constants::QuickBoostOfferId));
    Use(Elm);  // The boost has cards of this rifle now.
    EXPECT_TRUE(rules.CanMakeAnOffer(Constants::QuickBoostOfferId));
    complete(Elm);
    EXPECT_FALSE(rules.CanMakeAnOffer(Constants::QuickBoostOfferId));

    Use(Ash);
    EXPECT_TRUE(rules.CanMakeAnOffer(Constants::EpicBoostOfferId));
    EXPECT_TRUE(rules.CanBlackMarketOffer(Constants::BlackMarketOfferId));
    // Oak and Elm are complete already, so Ash was the last card that kept the black market open.
    complete(Ash);
    EXPECT_FALSE(rules.CanMakeAnOffer(Constants::EpicBoostOfferId));
    EXPECT_FALSE(rules.CanBlackMarketOffer(Constants::BlackMarketOfferId));
}

}  // namespace game
