/*
 * Connects containers with filters for trades between scene objects. The provider lists what its
 * filter selects from its container and hands out amounts on request; the receiver runs an offer
 * through its filter and adds the selection to its container. Both need their container and filter
 * set before use, since they dereference them directly.
 */
#include "game/items/inventories/items_exchange.h"

#include "engine/base/log.h"
#include "engine/base/register.h"
#include "game/items/inventories/items_container.h"
#include "game/items/inventories/items_filters.h"

namespace game {
REGISTER(ItemsProvider)
REGISTER(ItemsReceiver)
REGISTER(ItemsProviderAttribute)
REGISTER(ItemsReceiverAttribute)

// ---- ItemsProvider

void ItemsProvider::Describe(Fields<ItemsProvider>& fields) { FIELDS(_itemsContainer, _itemsFilter); }

std::vector<std::shared_ptr<Item>> ItemsProvider::GetProvidedItems() const {
    return _itemsFilter->Select(_itemsContainer->GetItems());
}

bool ItemsProvider::TryProvide(int32_t itemId, int32_t amount, const PlacementInfo& placement) {
    // RemoveItem doesn't report a shortfall, so the answer has to come from this check. A request
    // for 8 from a stack of 5 returns false and leaves the 5.
    if (!_itemsContainer->ContainsItem(itemId, amount)) return false;
    _itemsContainer->RemoveItem(itemId, amount, placement);
    return true;
}

bool ItemsProvider::TryProvide(const Item& item, const PlacementInfo& placement) {
    // Without the test of the amount, a request for 0 would succeed wherever a stack exists.
    return item.Id() != 0 && item.Amount() > 0 && TryProvide(item.Id(), item.Amount(), placement);
}

// ---- ItemsReceiver

void ItemsReceiver::Describe(Fields<ItemsReceiver>& fields) { FIELDS(_itemsContainer, _itemsFilter); }

IItemsReceiver::Items ItemsReceiver::GetReceivedItems(const std::vector<int32_t>& itemIds,
                                                      const std::vector<int32_t>& amounts) const {
    return _itemsFilter->Select(itemIds, amounts);
}

IItemsReceiver::Items ItemsReceiver::GetReceivedItems(const Items& items) const { return _itemsFilter->Select(items); }

void ItemsReceiver::Receive(int32_t itemId, int32_t amount, const PlacementInfo& placement) {
    Items selection;
    try {
        // Only the filter runs inside the try block; what the container throws while adding still
        // reaches the caller.
        selection = GetReceivedItems({itemId}, {amount});
    } catch (const std::exception&) {
        Log::Exception();
        return;
    }
    for (const auto& item : selection) _itemsContainer->AddItem(item->Id(), item->Amount(), placement);
}

void ItemsReceiver::Receive(const Items& items, const PlacementInfo& placement) {
    // This overload of AddItem skips stacks without an id or with less than 1. A failure of the
    // filter goes on to the caller.
    for (const auto& item : GetReceivedItems(items)) _itemsContainer->AddItem(*item, placement);
}

}  // namespace game
