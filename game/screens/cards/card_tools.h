#pragma once
// What the grids, tiles and screens of cards have in common.
#include <stdexcept>

#include "engine/base/format.h"
#include "game/core/attributes/tags.h"
#include "game/items/items_config.h"
#include "game/items/prices/price.h"

namespace engine {
class Image;
class Label;
}  // namespace engine

namespace game {

class ItemsManager;
class PriceAttribute;
class UnlockItemCondition;

// Returns the definition of the item whose id the store has. It throws when there is none.
const ItemData& RequireItemData(const ItemsManager& items, const IAttributable& item);

// Returns an attribute of the statics group that the content must have given to the item. It throws when it is missing.
template <class TAttribute>
const TAttribute& RequireAttribute(const ItemData& item) {
    if (const auto* attribute = item.GetAttribute<StaticsTag, TAttribute>()) return *attribute;
    throw std::runtime_error(Format("The item {0} has no {1}.", item.Id().Name(), TypeOf<TAttribute>().name));
}

// These return the two prices of a card's next level: its currency, and more cards of the same item. They throw when the
// card names no such price.
std::shared_ptr<ItemPrice> RequireCurrencyPrice(const ItemData& card);
std::shared_ptr<ItemPrice> MakeCardsPrice(const ItemData& card, PlacementInfo placement = {});
// This form is for a caller that has looked up the card's PriceAttribute already.
std::shared_ptr<ItemPrice> RequireCurrencyPrice(const ItemData& card, const PriceAttribute* attribute);

// Returns the condition that unlocks a look. It throws when the item has none.
std::shared_ptr<UnlockItemCondition> RequireUnlockCondition(const ItemData& look);
// Writes "3/10" and fills the bar accordingly.
void ShowUnlockProgress(const UnlockItemCondition& condition, Label& label, Image& bar);

}  // namespace game
