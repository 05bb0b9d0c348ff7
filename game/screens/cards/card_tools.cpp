/*
 * Turns lookups that can fail into ones that return a usable result or throw an error naming the
 * item, so callers need no null checks. An upgrade's currency price comes from the card's
 * PriceAttribute, its price in cards from UpgradeSelfRequirementAttribute.
 */
#include "game/screens/cards/card_tools.h"

#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/core/conditions/condition_attributes.h"
#include "game/items/items_manager.h"
#include "game/items/prices/price_attribute.h"
#include "game/progression/upgrades/affordable_upgrades.h"
#include "game/progression/upgrades/upgrade_attributes.h"
#include "game/shop/offers/unlock_item_condition.h"

namespace game {

const ItemData& RequireItemData(const ItemsManager& items, const IAttributable& item) {
    const int32_t id = GetStoreId(item).Id();
    if (const ItemData* data = items.GetItemData(id)) return *data;
    // Without a definition there is no name to report, so the message gives the number.
    throw std::runtime_error(Format("The item {0} has no definition.", id));
}

std::shared_ptr<ItemPrice> RequireCurrencyPrice(const ItemData& card) {
    return RequireCurrencyPrice(card, card.GetAttribute<StaticsTag, PriceAttribute>());
}

std::shared_ptr<ItemPrice> RequireCurrencyPrice(const ItemData& card, const PriceAttribute* attribute) {
    if (auto price = GetUpgradeCurrencyPrice(attribute)) return price;
    throw std::runtime_error(Format("The item {0} has no ComplexPrice that begins with an item.", card.Id().Name()));
}

std::shared_ptr<ItemPrice> MakeCardsPrice(const ItemData& card, PlacementInfo placement) {
    const int32_t amount = RequireAttribute<UpgradeSelfRequirementAttribute>(card).Amount();
    return Make<ItemPrice>(card.Id().Id(), amount, std::move(placement));
}

std::shared_ptr<UnlockItemCondition> RequireUnlockCondition(const ItemData& look) {
    // There are two ways to fail: RequireAttribute throws when the look has no condition, and the
    // error below tells of a condition of another kind.
    if (auto condition = Cast<UnlockItemCondition>(RequireAttribute<ConditionAttribute>(look).Value()))
        return condition;
    throw std::runtime_error(Format("The item {0} has no UnlockItemCondition.", look.Id().Name()));
}

void ShowUnlockProgress(const UnlockItemCondition& condition, Label& label, Image& bar) {
    const int current = condition.CurrentValue(), required = condition.SatisfyingValue();
    label.SetText(Format("{0}/{1}", current, required));
    // Both numbers become floats first, so 3 of 10 fills 0.3 where whole numbers would give 0. A
    // requirement of 0 counts as full, which also avoids a division by zero.
    bar.SetFillAmount(required > 0 ? static_cast<float>(current) / static_cast<float>(required) : 1);
}

}  // namespace game
