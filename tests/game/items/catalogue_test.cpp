// These tests hold the authored cards and looks against the tables that must know of them.
#include <map>
#include <set>

#include "engine/content/content.h"
#include "game/combat/combat_attributes.h"
#include "game/core/attributes/common_attributes.h"
#include "game/core/attributes/reference_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/core/conditions/condition_attributes.h"
#include "game/items/equipment/equipments_manager.h"
#include "game/items/equipment/units_manager.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/items/item_attributes.h"
#include "game/items/items_manager.h"
#include "game/items/prices/price_attribute.h"
#include "game/items/rewards/reward_attributes.h"
#include "game/items/sprite_attributes.h"
#include "game/progression/arenas/arena_config.h"
#include "game/progression/arenas/arena_formula_nodes.h"
#include "game/progression/cases/case_attributes.h"
#include "game/progression/cases/cases_config.h"
#include "game/progression/gameplay_events/gameplay_events_manager.h"
#include "game/progression/opponent_profiles/enemy_profile_config.h"
#include "game/progression/upgrades/upgrade_attributes.h"
#include "game/progression/upgrades/upgrade_manager.h"
#include "game/screens/cards/previews/preview_carousel_container.h"
#include "game/services/assets/assets_manager.h"
#include "game/shop/offers/offers_config.h"
#include "game/shop/offers/unlock_item_condition.h"
#include "tests/game/game_test.h"

namespace game {

// Starts the whole game and splits the items that have an equipment type into looks, which are
// hair, faces and emoji, and cards, which are the rest. The items belong to the ItemsManager, so
// these pointers must not be used after a Restart.
struct CatalogueTest : GameTest {
    std::vector<ItemData*> cards, looks;

    CatalogueTest() {
        AddAll();
        Start();
        for (const auto& item : Get<ItemsManager>().GetAllItemData()) {
            if (!Has<EquipmentTypeAttribute>(*item)) continue;
            const bool isLook = Has<HairTypeAttribute, FaceTypeAttribute, EmojiTypeAttribute>(*item);
            (isLook ? looks : cards).push_back(item.get());
        }
    }
    // One match is enough. A check that needs several attributes at once joins calls with &&, as
    // the one for price and reward does.
    template <class... Attributes>
    static bool Has(const ItemData& item) {  // any of them
        return (item.ContainAttribute<StaticsTag, Attributes>() || ...);
    }
    // The rarity is the concrete type of the stored attribute, not a value in it, and types are
    // compared by address. The item must have one, because the pointer is used untested.
    static const Type* RarityOf(const ItemData& item) {
        return &item.GetAttribute<StaticsTag, RarityAttribute>()->GetType();
    }
    // The limit is found through the upgrade key. A test below makes sure that this key is the
    // card's own id, so that no two cards share their upgrades.
    int32_t MaxLevelOf(const ItemData& card) {
        return Get<UpgradeManager>().GetMaxUpgradeLevel(card.GetValue<StaticsTag, UpgradeKeyAttribute>());
    }
    const ItemData& GetItem(int32_t id) { return *Get<ItemsManager>().GetItemData(id); }
};

TEST_F(CatalogueTest, EveryCardHasAPictureOfItsOwnDropsFromACaseAndCanBeUpgraded) {
    std::set<int32_t> dropped;
    for (const auto& data : Content::Load<CasesConfig>("configs/cases").Datas())
        for (const auto& pools : {data->GuaranteedDropDatas, data->DropDatas})
            for (const auto& pool : pools)
                for (const WeightedItemDrop& drop : pool->ItemsToDrop) {
                    // The id of a pool is a rarity type, and what lies in the pool must have that
                    // same rarity.
                    EXPECT_EQ(RarityOf(GetItem(drop.Id)), pool->Id) << drop.Id.ToString();
                    dropped.insert(drop.Id);
                }
    Map<int32_t, int32_t> announcedFor;  // the arena for which the road announces a card
    // A card is announced for the arena after the level of its entry: one listed under level 2
    // must have the restriction 3.
    for (const LeagueUnlockInfo& info : Content::Load<ArenaConfig>("configs/arenas").ABLeagueUnlockInfos)
        for (const int32_t id : info.Items) announcedFor[id] = info.Level + 1;

    std::map<const void*, std::string> pictures;
    for (const ItemData* card : cards) {
        SCOPED_TRACE(card->Id().Name());
        // A picture that is already known is not overwritten, so the message can name the card
        // that had it first.
        const auto [known, isNew] =
            pictures.emplace(card->GetValue<StaticsTag, BigIconAttribute>().Get(), card->Id().Name());
        EXPECT_TRUE(isNew) << "has the same BigIconAttribute as " << known->second;
        EXPECT_TRUE(dropped.contains(card->Id())) << "is in no pool of content/configs/cases.json";
        // A card that no entry announces gets 0 from the map and must be open from the start. The
        // default of -1 makes a card without any restriction attribute fail instead of passing as
        // 0.
        EXPECT_EQ((card->GetValue<StaticsTag, AreaLevelRestrictionAttribute>(-1)), announcedFor[card->Id()])
            << "is announced for another arena in the ABLeagueUnlockInfos of content/configs/arenas.json";
        EXPECT_GT((card->GetValue<CharacteristicsTag, PowerAttribute>()), 0);
        EXPECT_EQ((card->GetValue<StaticsTag, UpgradeKeyAttribute>().Id()), card->Id().Id());
        EXPECT_TRUE(Has<PriceAttribute>(*card) && Has<RewardAttribute>(*card));
        EXPECT_TRUE(MaxLevelOf(*card) >= 1 && MaxLevelOf(*card) <= 20);
    }
}

TEST_F(CatalogueTest, EveryUpgradeGainsPowerAndDamageOrHealth) {
    for (const ItemData* card : cards) {
        // Health and damage are added together so that one check fits both weapons and clothes.
        const auto measure = [card] {
            return std::pair(card->GetValue<CharacteristicsTag, PowerAttribute>(),
                             card->GetValue<CharacteristicsTag, HealthAttribute>() +
                                 card->GetValue<CharacteristicsTag, TotalDamageAttribute>());
        };
        for (int32_t level = 1; level <= MaxLevelOf(*card); ++level) {
            // The values are read before the upgrade, which changes the card itself, so each level
            // is compared with the one before it. A step from 10 to 10.9 would fail.
            const auto [power, strength] = measure();
            Get<UpgradeManager>().AddUpgradeLevel(card->Id(), 1);
            EXPECT_GE(measure().first, power + 1) << card->Id().Name() << " " << level;
            EXPECT_GE(measure().second, strength + 1) << card->Id().Name() << " " << level;
        }
    }
}

// Later arenas and the weapon tutorials only allow more, so a new player is the worst case. Where a case prefers cards
// that the player lacks, a pool may come down to a single one.
TEST_F(CatalogueTest, NoPoolOfACaseCanRunOutOfAllowedCards) {
    for (const auto& data : Content::Load<CasesConfig>("configs/cases").Datas()) {
        // Counts the cards of a pool that a new player may get. Of four cards, one for arena 2 and
        // one shotgun, two remain, or three if the case ignores the tutorial.
        const auto countAllowed = [&](const CaseDropData& pool) {
            return std::ranges::count_if(pool.ItemsToDrop, [&](const WeightedItemDrop& drop) {
                const ItemData& item = GetItem(drop.Id);
                return item.GetValue<StaticsTag, AreaLevelRestrictionAttribute>() == 0 &&
                       (data->IgnoreTutorial || !Has<ShotgunTypeAttribute, RocketTypeAttribute>(item));
            });
        };
        const bool prefersNew = data->GetValue<StaticsTag, NewCardDropChanceAttribute>() > 0;
        // The draws are the most that may fall on this pool. If the case prefers new cards, one
        // card is all that can be relied on, however many are allowed.
        const auto expectEnough = [&](const CaseDropData& pool, int64_t draws) {
            EXPECT_LE(draws, prefersNew ? 1 : countAllowed(pool)) << data->Id().Name() << " " << pool.Id->name;
        };
        Map<const Type*, int> guaranteed;  // by rarity
        // The count rises before the check, so the second guaranteed pool of a rarity must offer
        // at least two allowed cards.
        for (const auto& pool : data->GuaranteedDropDatas) expectEnough(*pool, ++guaranteed[pool->Id]);
        // The worst case is that all free draws hit the same pool. A case of 5 cards with 2
        // guaranteed ones has 3 free draws, and if one of the guaranteed has this rarity, the pool
        // needs 1 + 3 = 4 allowed cards.
        const auto freeDraws =
            data->GetValue<StaticsTag, RequiredCardsAmountAttribute>() - std::ssize(data->GuaranteedDropDatas);
        for (const auto& pool : data->DropDatas) expectEnough(*pool, guaranteed[pool->Id] + freeDraws);
    }
}

TEST_F(CatalogueTest, NoOpponentHasALevelThatPlayersCannotReach) {
    // The rule for the arenas behind the last entry knows no last levels, so nobody must get there within half a year.
    constexpr int32_t LastOfHalfAYear = 22;
    const auto& opponents = Content::Load<EnemyProfileConfig>("configs/opponents");
    // The second part of the result tells whether the rule behind the last entry was used, which
    // must not happen yet for this arena.
    EXPECT_FALSE(opponents.GetEnemyEquipmentDataInfo(LastOfHalfAYear).second);
    for (const auto& arena : opponents.Datas())
        for (const ItemData* card : cards) {
            // Each arena needs a range for the rarity of each card. A missing one ends the test,
            // since the next line reads from it.
            const RangeUpgradeLevel* range = arena->EnemyItemsUpgradeLevelRange.Find(RarityOf(*card));
            ASSERT_TRUE(range) << arena->Id().Name();
            // The last number of the range is taken as the highest level that an opponent can
            // have.
            EXPECT_LE(range->RangeLevel.back(), MaxLevelOf(*card)) << arena->Id().Name() << " " << card->Id().Name();
        }
}

TEST_F(CatalogueTest, EveryArenaWithOpponentsOfItsOwnRecommendsAPowerThatPlayersCanReach) {
    Map<const Type*, float> best;  // by kind
    for (const ItemData* card : cards) {
        // Cards are raised to their last level in place. This doesn't reach other tests, because
        // each one starts a game of its own.
        Get<UpgradeManager>().AddUpgradeLevel(card->Id(), MaxLevelOf(*card));
        // One item of a kind is counted, so only the strongest matters. With cards of 40 and 55 in
        // one kind, 55 goes into the sum.
        float& power = best[&card->GetAttribute<StaticsTag, EquipmentTypeAttribute>()->GetType()];
        power = std::max(power, card->GetValue<CharacteristicsTag, PowerAttribute>());
    }
    // The health of the player's first unit is the base to which the best card of each kind is
    // added.
    float most = Get<UnitsManager>().GetPlayerDatas().front()->GetValue<CharacteristicsTag, HealthAttribute>();
    for (const auto& [kind, power] : best) most += power;
    const auto arenas = std::ssize(Content::Load<EnemyProfileConfig>("configs/opponents").Datas());
    const FormulaValue& recommended = Content::Load<ArenaConfig>("configs/arenas").LeagueRecommendedPower;
    for (int arena = 0; arena < arenas; ++arena)
        EXPECT_LT(recommended.GetValueWithContext(FormulaContext().Set<GetArenaLevel>(static_cast<float>(arena))), most)
            << arena;
}

TEST_F(CatalogueTest, TheCarouselShowsEveryWeapon) {
    const auto taken = Get<AssetsManager>().GetAsset(
        AddressableInstantiateContract<PreviewCarouselContainer>("screens/cards/previews/weapons"));
    while (!taken.IsDone()) Pass(0.02);
    PreviewCarouselContainer& carousel = *taken.GetResult();
    for (const ItemData* card : cards) {
        if (!Has<WeaponTypeAttribute, ShotgunTypeAttribute, RocketTypeAttribute>(*card)) continue;
        // Weapons are spawned one at a time and the model is found by the name of its card, so the
        // objects in the carousel must be named like the cards.
        carousel.SpawnAll({card->Id()}, false, {});
        const SceneObject* model = carousel.SpawnPoint().GetObject().Find(card->Id().Name());
        EXPECT_TRUE(model && model->IsActive())
            << card->Id().Name() << " is missing in content/screens/cards/previews/weapons.json";
    }
}

TEST_F(CatalogueTest, EveryLookIsOwnedIsWatchedAndCanBeUnlocked) {
    const std::vector<ItemData*> watched = Get<GameplayEventsManager>().GetAllCustomizationItems();
    std::set<int32_t> offerTokens;
    float allPower = 0;
    for (const ItemData* look : looks) {
        SCOPED_TRACE(look->Id().Name());
        // Exactly one entry is required, so a look that is listed twice fails as well as one that
        // is forgotten.
        EXPECT_EQ(std::ranges::count(watched, look), 1);
        // A new player already has each look in the inventory, although the condition checked
        // below may still lock it.
        EXPECT_EQ(Get<InventoriesManager>().GetItemAmount(look->Id()), 1);
        EXPECT_TRUE((look->ContainAttribute<CharacteristicsTag, PowerAttribute>()));
        allPower += look->GetValue<CharacteristicsTag, PowerAttribute>();

        const auto* condition = Cast<UnlockItemCondition>(look->GetValue<StaticsTag, ConditionAttribute>().get());
        ASSERT_TRUE(condition);
        // Looks that are earned by playing are done here, as the remaining checks concern offers.
        if (condition->UnlockType() == UnlockItemCondition::Unlock::GameActions) continue;
        EXPECT_FALSE(condition->WasSatisfied());
        ASSERT_TRUE(condition->OfferData());
        const auto* reward = Cast<TokenReward>(condition->OfferData()->Reward().get());
        // The offer must pay out the very token for which the condition waits, or buying it would
        // not unlock the look.
        EXPECT_TRUE(reward && reward->TokenId() == condition->TokenId());
        // The insertion fails for a token seen before, since one purchase would then unlock two
        // looks.
        EXPECT_TRUE(offerTokens.insert(condition->TokenId()).second);
    }
    EXPECT_LT(allPower, 1);  // An opponent's power counts his hair and his face too.
}

}  // namespace game
