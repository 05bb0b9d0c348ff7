// The first hours of a player, with the real content.
#include <gmock/gmock.h>

#include <cmath>
#include <functional>

#include "game/core/attributes/tags.h"
#include "game/core/formulas/attribute_formula_manager.h"
#include "game/core/ids/constants.h"
#include "game/duel/result/match_booking.h"
#include "game/items/equipment/equipments_manager.h"
#include "game/items/equipment/units_manager.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/items/item_attributes.h"
#include "game/items/items_manager.h"
#include "game/items/prices/price_attribute.h"
#include "game/items/prices/price_handlers.h"
#include "game/items/prices/purchase_protection.h"
#include "game/items/rewards/reward_attributes.h"
#include "game/items/rewards/reward_handlers.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/progression/cases/cases_manager.h"
#include "game/progression/leagues/leagues_manager.h"
#include "game/progression/levels/progress_manager.h"
#include "game/progression/opponent_profiles/enemy_profile_manager.h"
#include "game/progression/upgrades/upgrade_attributes.h"
#include "game/progression/upgrades/upgrade_manager.h"
#include "game/services/analytics/analytics_manager.h"
#include "game/services/device/notifications_manager.h"
#include "game/services/events/events_manager.h"
#include "game/services/game_manager.h"
#include "game/services/saves/database_manager.h"
#include "game/tokens/tokens_manager.h"
#include "tests/game/game_test.h"

namespace game {

using testing::AnyOf;

// Plays the steps of a young player through the services themselves, without scenes. Belongings
// turns the outcome into one text, which makes the states before and after a kill easy to compare.
struct EconomyRun : GameTest {
    static constexpr int32_t Woodpecker = UID::Hash("Woodpecker"), Kestrel = UID::Hash("Kestrel");

    EconomyRun() {
        Start<GameManager, DatabaseManager, TokensManager, EventsManager, ItemsManager, InventoriesManager,
              UnitsManager, EquipmentsManager, RewardsManager, ItemRewardHandler, TokenRewardHandler, CaseRewardHandler,
              ComplexRewardHandler, PurchasesManager, PurchaseProtection, ItemPriceHandler, ComplexPriceHandler,
              UpgradeManager, AttributeFormulaManager, ArenaManager, EnemyProfileManager, ProgressManager,
              AnalyticsManager, NotificationsManager, LeaguesManager, CasesManager, MatchBooking>();
    }

    void Grant(std::shared_ptr<IReward> reward) {
        EXPECT_TRUE(Get<RewardsManager>().TryReceive(std::move(reward), InventoryRewardSource()).GetResult());
    }
    // Returns the outcome and doesn't check it, so the caller has to. Grant above does its own
    // check.
    bool Pay(std::shared_ptr<IPrice> price) {
        return Get<PurchasesManager>().TryPurchase(std::move(price)).GetResult();
    }

    void Book(const MatchEarnings& earnings) {
        // Cups, money and gems of a duel are booked inside one save. Saved apart, a kill between
        // them would leave a state that the test below doesn't accept.
        Get<MatchBooking>().SaveInOneStep([&] { Get<MatchBooking>().Book(earnings, {}); });
    }

    void ReachCups(int32_t cups) {
        // Sets the cups and doesn't add to them, then claims what the arena's road gives at that
        // number.
        Get<InventoriesManager>().SetItemAmount(Constants::TrophiesCurrencyId, cups, {});
        Get<ArenaManager>().TryGetArenaReward(cups);
    }

    // What the menu does with a case that waits.
    void OpenCase() {
        CasesManager& cases = Get<CasesManager>();
        // The queue must not be empty. The case is copied out, because its entry is removed at the
        // end and is still needed until then.
        const CaseRef next = cases.CaseIdToObtainQueue().front();
        cases.OpenCaseSpecific(next);
        Grant(cases.GetCaseData(next)->ExpCurrencyReward);
        cases.RemoveCaseFromQueue(next);
    }
    // What the card's screen does.
    void Upgrade(int32_t card) {
        const ItemData& data = *Get<ItemsManager>().GetItemData(card);
        // An upgrade is paid for twice: with the price, and with this many copies of the card
        // itself. The reward and the new level come after both payments.
        const int32_t cards = data.GetAttribute<StaticsTag, UpgradeSelfRequirementAttribute>()->Amount();
        EXPECT_TRUE(Pay(data.GetAttribute<StaticsTag, PriceAttribute>()->Value()));
        EXPECT_TRUE(Pay(Make<ItemPrice>(card, cards)));
        Grant(data.GetAttribute<StaticsTag, RewardAttribute>()->Value());
        const auto& key = data.GetAttribute<StaticsTag, UpgradeKeyAttribute>()->Value();
        EXPECT_TRUE(Get<UpgradeManager>().TryUpgrade(key, false).GetResult());
    }

    // All that the player has, as a text.
    std::string Belongings() {
        const auto& arenas = Get<ArenaManager>();
        // A rifle owned once, at level 0 and in use, reads "Kestrel:1/0*": the amount, the level,
        // and a star for what is equipped. Waiting cases follow at the end.
        std::string all = std::to_string(arenas.GetTotalGames(GameResult::Total)) + " duels, arena " +
                          std::to_string(arenas.SelectedLeagueIndex());
        for (const auto& item : Get<InventoriesManager>().GetItems()) {
            const int32_t id = item->Id();
            all += " " + Get<ItemsManager>().GetItemData(id)->Id().Name() + ":" + std::to_string(item->Amount()) + "/" +
                   std::to_string(Get<UpgradeManager>().GetUpgradeLevel(id)) +
                   (Get<EquipmentsManager>().CheckEquipped(id) ? "*" : "");
        }
        for (const CaseRef& waiting : Get<CasesManager>().CaseIdToObtainQueue()) all += " case " + waiting.ToText();
        return all;
    }
};

TEST_F(EconomyRun, EachStepIsThereOnceWheneverTheGameIsKilled) {
    // The steps build on one another and must keep their order. The case has to be there before it
    // is opened, and the gift brings the Kestrel that is upgraded and equipped later.
    const std::pair<const char*, std::function<void()>> steps[] = {
        {"a gift",
         [&] {
             Grant(Make<ItemReward>(Constants::SoftCurrencyId, 100));
             Grant(Make<ItemReward>(Kestrel, 1));
         }},
        {"a payment", [&] { EXPECT_TRUE(Pay(Make<ItemPrice>(Constants::SoftCurrencyId, 40))); }},
        {"a case", [&] { Grant(Make<CaseReward>(UID::Hash("WoodenCase"), 1)); }},
        {"what is in it", [&] { OpenCase(); }},
        {"an upgrade", [&] { Upgrade(Kestrel); }},
        {"a new rifle", [&] { Get<EquipmentsManager>().EquipItem(WeaponTypeAttribute(), Kestrel); }},
        {"a won duel", [&] { Book({.Victory = true, .Cups = 15, .Money = 65, .Gems = 1}); }},
        {"a lost duel", [&] { Book({.Cups = 5, .Money = 15}); }},
        {"the road through an arena", [&] { ReachCups(90); }},
        {"the next arena", [&] { ReachCups(110); }},
    };
    for (const double moment : {0., 0.3, 0.6, 0.9, 1.5}) {
        // The saves go before the restart, so that each round begins with a new player.
        for (const auto& file : std::filesystem::directory_iterator(folder.path)) remove_all(file);
        KillAndRestart();
        for (const auto& [what, step] : steps) {
            SCOPED_TRACE(std::string(what) + ", killed " + std::to_string(moment) + " s later");
            // Gives earlier changes time to reach the disk, so that `earlier` is a state which a
            // kill cannot take away.
            Pass(2, 0.1);
            const std::string earlier = Belongings();
            Get<InventoriesManager>().AddItem(Constants::BricksCurrencyId, 1, {});  // waits to be saved
            Pass(0.5, 0.1);
            const std::string before = Belongings();
            step();
            const std::string after = Belongings();
            Pass(moment, 0.1);
            KillAndRestart();
            const std::string now = Belongings();
            // Up to 0.9 seconds after a step the kill may lose the step, or the step and the
            // brick, but nothing in between. At 1.5 seconds everything must be saved, so all three
            // choices become `after`.
            EXPECT_THAT(now, AnyOf(after, moment > 1 ? after : before, moment > 1 ? after : earlier));
            // A lost step is done again, because the following ones need what it brings.
            if (now != after) step();
        }
    }
}

TEST_F(EconomyRun, CasesHoldWhatTheirTablesSay) {
    constexpr int Openings = 10'000;
    for (const int32_t token : {Constants::GetShotgunTokenId, Constants::GetRocketTokenId})
        Get<TokensManager>().RegisterToken(token);
    // Together with the two tokens above, this sets the player's progress before the cases are
    // opened.
    for (int arena = 0; arena < 2; ++arena) Get<ArenaManager>().ForceUnlockArena();
    CasesManager& cases = Get<CasesManager>();
    const int32_t crate = UID::Hash("WoodenCase");
    Map<int32_t, int> drawn;             // by card
    testing::internal::CaptureStderr();  // of two lines for each
    for (int i = 0; i < Openings; ++i)
        for (const auto& reward : cases.OpenCaseSpecific(crate)) ++drawn[Cast<ItemReward>(reward)->ItemId()];
    testing::internal::GetCapturedStderr();

    // Three cards come out of each case, which makes 30,000 draws.
    const int draws = 3 * Openings;
    for (const auto& pool : cases.GetCaseData(crate)->DropDatas) {
        // A pool's weight is a percentage, shared equally by its cards. With a weight of 50 and
        // ten cards, each has a chance of 0.05: 1500 draws are expected with a deviation of about
        // 38, so up to about 151 more or fewer are accepted. A card must belong to one pool only,
        // or its draws would be counted together.
        const double chance = pool->Weight / 100 / static_cast<double>(pool->ItemsToDrop.size());
        const double deviation = std::sqrt(draws * chance * (1 - chance));
        for (const WeightedItemDrop& card : pool->ItemsToDrop)
            EXPECT_NEAR(drawn[card.Id], draws * chance, 4 * deviation) << card.Id.ToText();
    }
}

}  // namespace game
