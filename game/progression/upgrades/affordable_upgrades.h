#pragma once
// What a card's next levels cost, and how many of them the player can pay for.
#include <memory>

#include "game/items/prices/price.h"
#include "game/items/rewards/rewards.h"

namespace game {

class IAttributable;
class PriceAttribute;
class PurchasesManager;
class UpgradeManager;

// Returns the currency that a card's next level costs, which is the first part of its complex price. It is none when the
// card has no such price.
std::shared_ptr<ItemPrice> GetUpgradeCurrencyPrice(const IAttributable& card);
std::shared_ptr<ItemPrice> GetUpgradeCurrencyPrice(const PriceAttribute* attribute);
// Returns the last experience among the parts of a card's complex reward, or none.
std::shared_ptr<ItemReward> GetUpgradeExperience(const IAttributable& card);

// The longest run of levels, from the present one on, whose currency and cards the player holds all at once.
struct AffordableUpgrades {
    // Nothing is paid. A card without an upgrade key or a currency price has no affordable level.
    static AffordableUpgrades Count(const IAttributable& card, const UpgradeManager& upgrades,
                                    PurchasesManager& purchases, const PlacementInfo& cardsPlacement);

    int32_t Levels = 0;
    // The totals of those levels are never none. Currency and experience have the placement of the card's price.
    std::shared_ptr<ItemPrice> Currency;
    std::shared_ptr<ItemPrice> Cards;
    std::shared_ptr<ItemReward> Experience;
};

}  // namespace game
