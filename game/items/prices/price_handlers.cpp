/*
 * Checks and pays free, item and complex prices in coroutines. For item and complex prices,
 * TryPurchase first awaits CanPurchase and takes nothing if that says no. A complex price is split
 * by GetParts, and its parts go to the purchases manager with the same source.
 */
#include "game/items/prices/price_handlers.h"

#include "engine/base/register.h"
#include "game/items/inventories/inventories_manager.h"

namespace game {
REGISTER(VoidPriceHandler)
REGISTER(ItemPriceHandler)
REGISTER(ComplexPriceHandler)

Task<bool> VoidPriceHandler::CanPurchase(std::shared_ptr<IPrice>, InventoryPurchaseSource) { co_return true; }
Task<bool> VoidPriceHandler::TryPurchase(std::shared_ptr<IPrice>, InventoryPurchaseSource) { co_return true; }

Task<bool> ItemPriceHandler::CanPurchase(std::shared_ptr<IPrice> price, InventoryPurchaseSource source) {
    // The cast isn't checked, so the price given to this handler must be an ItemPrice and not
    // null.
    const auto& items = static_cast<const ItemPrice&>(*price);
    co_return _inventoriesManager->ContainsItem(_inventoriesManager->OrDefault(source.InventoryId), items.ItemId(),
                                                items.Amount());
}

Task<bool> ItemPriceHandler::TryPurchase(std::shared_ptr<IPrice> price, InventoryPurchaseSource source) {
    if (!co_await CanPurchase(price, source)) co_return false;
    const auto& items = static_cast<const ItemPrice&>(*price);
    _inventoriesManager->RemoveItem(_inventoriesManager->OrDefault(source.InventoryId), items.ItemId(), items.Amount(),
                                    items.PlacementInfo());
    co_return true;
}

// Amounts of the same item are added up before they are checked. With 100 owned, parts of 60 and
// 50 would each pass alone, but together they ask for 110 and fail. Other parts are checked one by
// one on the way. A price without parts can be paid.
Task<bool> ComplexPriceHandler::CanPurchase(std::shared_ptr<IPrice> price, InventoryPurchaseSource source) {
    // The sums are 64 bits wide, since several int32_t amounts together may not fit into 32.
    Map<int32_t, int64_t> items;  // of each, what all parts take together
    for (const auto& part : GetParts(price)) {
        if (const auto* item = Cast<ItemPrice>(part.get()))
            items[item->ItemId()] += item->Amount();
        else if (!co_await _purchasesManager->CanPurchase(part, source))
            co_return false;
    }
    for (const auto& [itemId, amount] : items)
        if (!co_await _purchasesManager->CanPurchase(Make<ItemPrice>(itemId, ToInteger(static_cast<double>(amount))),
                                                     source))
            co_return false;
    co_return true;
}

Task<bool> ComplexPriceHandler::TryPurchase(std::shared_ptr<IPrice> price, InventoryPurchaseSource source) {
    if (!co_await CanPurchase(price, source)) co_return false;
    // The first pass pays everything but items, and the second takes the items. If a rewarded
    // video or another such part fails, no item has been taken yet. Within a pass the parts keep
    // their order.
    for (const bool areItems : {false, true})
        for (const auto& part : GetParts(price))
            if (Is<ItemPrice>(part.get()) == areItems && !co_await _purchasesManager->TryPurchase(part, source))
                co_return false;
    co_return true;
}

}  // namespace game
