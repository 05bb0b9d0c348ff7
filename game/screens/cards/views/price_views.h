#pragma once
// Views of what it costs to upgrade a card.
#include "game/core/ids/uid.h"
#include "game/screens/cards/views/item_view.h"

namespace game {

class ItemsConfig;
class PurchasesManager;
class UpgradeManager;

// Shows the amount of one currency in the item's complex price. The label is empty when the price doesn't name it.
class AttributablePriceView : public AbstractItemView, public NumberLabel {
    REFLECTED(AttributablePriceView, AbstractItemView)
    static void Describe(Fields<AttributablePriceView>& fields);

public:
    void Initialize(DataRef data) override;

private:
    UIDRef<ItemsConfig> _itemId;  // The currency.
};

// Shows the currency of all the levels that the player can afford now.
class AttributableMaxPriceView : public AttributableNumberView {
    REFLECTED(AttributableMaxPriceView, AttributableNumberView)
    static void Describe(Fields<AttributableMaxPriceView>& fields);

    void Construct(Needs needs) { needs(_upgradeManager, _purchasesManager); }
    void Show(const IAttributable& item) override;

    UIDRef<ItemsConfig> _itemId;  // Only the log names it.
    const UpgradeManager* _upgradeManager = nullptr;
    PurchasesManager* _purchasesManager = nullptr;
};

}  // namespace game
