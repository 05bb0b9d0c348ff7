/*
 * Works out how many further levels of a card the player can pay for, and what they cost and give
 * in total. The currency comes from the first part of the card's price, the cards from its self
 * requirement and the experience from its reward. Count plays the levels through one by one,
 * evaluating these formulas with the level in a context, and pays nothing.
 */
#include "game/progression/upgrades/affordable_upgrades.h"

#include <ranges>

#include "game/core/attributes/attributable_asset.h"
#include "game/core/attributes/tags.h"
#include "game/core/ids/constants.h"
#include "game/items/prices/price_attribute.h"
#include "game/items/prices/purchases_manager.h"
#include "game/items/rewards/reward_attributes.h"
#include "game/progression/upgrades/upgrade_attributes.h"
#include "game/progression/upgrades/upgrade_formula_nodes.h"
#include "game/progression/upgrades/upgrade_manager.h"

namespace game {

std::shared_ptr<ItemPrice> GetUpgradeCurrencyPrice(const IAttributable& card) {
    return GetUpgradeCurrencyPrice(card.GetAttribute<StaticsTag, PriceAttribute>());
}

std::shared_ptr<ItemPrice> GetUpgradeCurrencyPrice(const PriceAttribute* attribute) {
    const auto* price = attribute ? Cast<ComplexPrice>(attribute->Value().get()) : nullptr;
    // None as well when the first part is not an item price, even if a later part is.
    return price && !price->Prices().empty() ? Cast<ItemPrice>(price->Prices().front()) : nullptr;
}

std::shared_ptr<ItemReward> GetUpgradeExperience(const IAttributable& card) {
    const auto reward = Cast<ComplexReward>(card.GetValue<StaticsTag, RewardAttribute>());
    if (!reward) return nullptr;
    // Goes from the back, so the last matching part wins when there are several.
    for (const auto& part : std::views::reverse(reward->Rewards()))
        if (auto items = Cast<ItemReward>(part); items && items->ItemId() == Constants::ExpItemId) return items;
    return nullptr;
}

namespace {

void Add(ItemAmount& total, int32_t amount) {
    // Adds in double, as the sum of two int32_t values could overflow.
    total.SetAmount(ToInteger(static_cast<double>(total.Amount()) + amount));
}

}  // namespace

AffordableUpgrades AffordableUpgrades::Count(const IAttributable& card, const UpgradeManager& upgrades,
                                             PurchasesManager& purchases, const PlacementInfo& cardsPlacement) {
    const auto price = GetUpgradeCurrencyPrice(card);
    const PlacementInfo placement = price ? price->PlacementInfo() : PlacementInfo();
    // The totals are made before the early return, so callers get objects with amount 0 even for a
    // card that can't be upgraded.
    AffordableUpgrades run{.Currency = Make<ItemPrice>(price ? price->ItemId().Id() : 0, 0, placement),
                           .Cards = Make<ItemPrice>(GetStoreId(card).Id(), 0, cardsPlacement),
                           .Experience = Make<ItemReward>(Constants::ExpItemId, 0, placement)};
    const auto* key = card.GetAttribute<StaticsTag, UpgradeKeyAttribute>();
    if (!price || !key) return run;

    const auto* requirement = card.GetAttribute<StaticsTag, UpgradeSelfRequirementAttribute>();
    const auto experience = GetUpgradeExperience(card);
    const auto canPayMore = [&purchases](const ItemPrice& total, int32_t amount) {
        // Tries the larger amount on a copy, so a failed check leaves the running total as it was.
        const auto larger = Make<ItemPrice>(total.ItemId(), total.Amount(), total.PlacementInfo());
        Add(*larger, amount);
        return purchases.CanPurchase(larger).GetResult();
    };
    const int32_t maxLevel = upgrades.GetMaxUpgradeLevel(key->Value());
    FormulaContext context;
    // The context holds the level being left, not the one reached. From level 3 with a maximum of
    // 5, the formulas are read for 3 and 4, which gives at most 2 levels.
    for (int32_t level = upgrades.GetUpgradeLevel(key->Value()); level < maxLevel; ++level) {
        context.Set<SelfUpgradeLevel>(level);
        const int32_t currency = price->GetValueWithContext(context);
        const int32_t cards = requirement ? requirement->GetValueWithContext(context) : 0;
        // Asks for the sum so far plus this level: if two levels cost 100 and 150, the second
        // check is for 250. Both checks come before either total grows, so the totals cover whole
        // levels only.
        if (!canPayMore(*run.Currency, currency) || !canPayMore(*run.Cards, cards)) break;
        Add(*run.Currency, currency);
        Add(*run.Cards, cards);
        // Experience is gained rather than paid, so it doesn't limit the run.
        if (experience) Add(*run.Experience, experience->GetValueWithContext(context));
        ++run.Levels;
    }
    return run;
}

}  // namespace game
