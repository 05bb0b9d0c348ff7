#pragma once
// Takes payments:
//
//     if (!co_await _purchases->TryPurchase(offer.GetPrice())) co_return false;
//
// Each class of prices has a handler that knows how. They are registered with the container.
#include <vector>

#include "engine/tasks/task.h"
#include "game/core/class_handlers.h"
#include "game/items/prices/price.h"

namespace game {

// Takes the prices of one class; gets no others.
class PriceHandler : public Object {
    REFLECTED(PriceHandler, Object)
public:
    explicit PriceHandler(const Type& priceType) : PriceType(priceType) {}

    const Type& PriceType;

    // The purchases manager calls it once, when it is built; other services may not be initialised yet.
    virtual void Initialize() {}
    // What a screen shows beside the price, if there is anything.
    virtual std::shared_ptr<IPriceStatus> GetPriceStatus(const IPrice& /*price*/, InventoryPurchaseSource /*source*/) {
        return nullptr;
    }
    virtual Task<bool> CanPurchase(std::shared_ptr<IPrice> price, InventoryPurchaseSource source) = 0;
    // False when nothing was taken.
    virtual Task<bool> TryPurchase(std::shared_ptr<IPrice> price, InventoryPurchaseSource source) = 0;
};

class PurchasesManager : public Object {
    REFLECTED(PurchasesManager, Object)
public:
    // No price at all is always paid; one that nobody handles never is.
    Task<bool> CanPurchase(std::shared_ptr<IPrice> price, InventoryPurchaseSource source = {});
    Task<bool> TryPurchase(std::shared_ptr<IPrice> price, InventoryPurchaseSource source = {});
    std::shared_ptr<IPriceStatus> GetPriceStatus(const IPrice& price, InventoryPurchaseSource source = {}) const;

private:
    void Construct(std::vector<PriceHandler*> handlers);

    ClassHandlers<PriceHandler> _handlers;
};

}  // namespace game
