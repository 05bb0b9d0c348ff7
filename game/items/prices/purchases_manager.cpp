/*
 * Passes each price to the handler found for it and answers by itself only when there is no price
 * or no handler. Construct fills the table that the other methods read, so it has to run first.
 * The price is looked up before std::move empties the pointer.
 */
#include "game/items/prices/purchases_manager.h"

#include "engine/base/register.h"

namespace game {
namespace {

// Wraps a ready answer in a task, so that CanPurchase needn't be a coroutine with a frame of its
// own.
Task<bool> Answer(bool answer) { co_return answer; }

}  // namespace

REGISTER(PriceHandler)
REGISTER(PurchasesManager)

void PurchasesManager::Construct(std::vector<PriceHandler*> handlers) {
    for (PriceHandler* handler : handlers) {
        _handlers.Add(handler->PriceType, *handler);
        handler->Initialize();
    }
}

Task<bool> PurchasesManager::CanPurchase(std::shared_ptr<IPrice> price, InventoryPurchaseSource source) {
    // Badges ask this for every card in every inventory event, so the handler's task is passed on as it is.
    if (!price) return Answer(true);
    PriceHandler* handler = _handlers.Find(*price);
    return handler ? handler->CanPurchase(std::move(price), source) : Answer(false);
}

Task<bool> PurchasesManager::TryPurchase(std::shared_ptr<IPrice> price, InventoryPurchaseSource source) {
    if (!price) co_return true;
    PriceHandler* handler = _handlers.Find(*price);
    if (!handler) co_return false;
    co_return co_await handler->TryPurchase(std::move(price), source);
}

std::shared_ptr<IPriceStatus> PurchasesManager::GetPriceStatus(const IPrice& price,
                                                               InventoryPurchaseSource source) const {
    PriceHandler* handler = _handlers.Find(price);
    return handler ? handler->GetPriceStatus(price, source) : nullptr;
}

}  // namespace game
