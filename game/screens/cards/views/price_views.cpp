/*
 * Shows prices as a number in a label and logs each amount it writes. One view looks for its
 * currency among the parts of the item's complex price; the other takes the currency total that
 * AffordableUpgrades counts. Both then lay out the label's row again.
 */
#include "game/screens/cards/views/price_views.h"

#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/ui/label.h"
#include "game/core/attributes/tags.h"
#include "game/items/items_config.h"
#include "game/items/prices/price_attribute.h"
#include "game/items/prices/purchases_manager.h"
#include "game/progression/upgrades/affordable_upgrades.h"
#include "game/progression/upgrades/upgrade_manager.h"

namespace game {

namespace {

void LogAmount(int32_t itemId, int32_t amount) {
    Log::Info(Format("Price amount for item {0} is {1}", itemId, amount));
}

}  // namespace

REGISTER(AttributablePriceView)
void AttributablePriceView::Describe(Fields<AttributablePriceView>& fields) {
    FIELDS(_itemId);
    // The view doesn't derive from AttributableNumberView, so it must describe the number's fields
    // itself.
    DescribeNumber(fields);
}

void AttributablePriceView::Initialize(DataRef data) {
    const auto* item = data.As<IAttributable>();
    const auto price = item ? Cast<ComplexPrice>(item->GetValue<StaticsTag, PriceAttribute>()) : nullptr;
    // Anything but a complex price leaves the label and _lastData as they are.
    if (!price) return;
    // The first match ends the search. With parts for the currencies 3 and 7 and an _itemId of 7,
    // the first part empties the label and the second writes its amount.
    for (const auto& part : price->Prices()) {
        if (const auto items = Cast<ItemPrice>(part); items && items->ItemId() == _itemId) {
            const int32_t amount = items->Amount();
            LogAmount(_itemId, amount);
            Write(amount);
            _lastData = std::move(data);
            return RebuildLayout(*_amountLabel);
        }
        _amountLabel->SetText("");
    }
    RebuildLayoutNextFrame(_amountLabel).Forget();
}

REGISTER(AttributableMaxPriceView)
void AttributableMaxPriceView::Describe(Fields<AttributableMaxPriceView>& fields) { FIELDS(_itemId); }

void AttributableMaxPriceView::Show(const IAttributable& item) {
    const int32_t amount =
        AffordableUpgrades::Count(item, *_upgradeManager, *_purchasesManager, "attributable_max_price_view_initialize")
            .Currency->Amount();
    LogAmount(_itemId, amount);
    Write(amount);
    RebuildLayoutNextFrame(_amountLabel).Forget();
}

}  // namespace game
