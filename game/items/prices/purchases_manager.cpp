#include "game/items/prices/purchases_manager.h"

#include "engine/base/register.h"

namespace game {
REGISTER(PriceHandler)
REGISTER(PurchasesManager)

void PurchasesManager::Construct(std::vector<PriceHandler*> handlers) {
    for (PriceHandler* handler : handlers) {
        _handlers.Add(handler->PriceType, *handler);
        handler->Initialize();
    }
}

Task<bool> PurchasesManager::CanPurchase(std::shared_ptr<IPrice> price, InventoryPurchaseSource source) {
    if (!price) co_return true;
    PriceHandler* handler = _handlers.Find(*price);
    co_return handler&& co_await handler->CanPurchase(std::move(price), source);
}

Task<bool> PurchasesManager::TryPurchase(std::shared_ptr<IPrice> price, InventoryPurchaseSource source) {
    if (!price) co_return true;
    PriceHandler* handler = _handlers.Find(*price);
    co_return handler&& co_await handler->TryPurchase(std::move(price), source);
}

std::shared_ptr<IPriceStatus> PurchasesManager::GetPriceStatus(const IPrice& price,
                                                               InventoryPurchaseSource source) const {
    PriceHandler* handler = _handlers.Find(price);
    return handler ? handler->GetPriceStatus(price, source) : nullptr;
}

}  // namespace game
