#pragma once
#include "game/items/prices/purchases_manager.h"

namespace game {

class InventoriesManager;

class VoidPriceHandler : public PriceHandler {
    REFLECTED(VoidPriceHandler, PriceHandler)
public:
    VoidPriceHandler() : PriceHandler(TypeOf<VoidPrice>()) {}

    Task<bool> CanPurchase(std::shared_ptr<IPrice> price, InventoryPurchaseSource source) override;
    Task<bool> TryPurchase(std::shared_ptr<IPrice> price, InventoryPurchaseSource source) override;
};

// Takes the items out of the inventory that the source names.
class ItemPriceHandler : public PriceHandler {
    REFLECTED(ItemPriceHandler, PriceHandler)
public:
    ItemPriceHandler() : PriceHandler(TypeOf<ItemPrice>()) {}

    Task<bool> CanPurchase(std::shared_ptr<IPrice> price, InventoryPurchaseSource source) override;
    Task<bool> TryPurchase(std::shared_ptr<IPrice> price, InventoryPurchaseSource source) override;

private:
    void Construct(Needs needs) { needs(_inventoriesManager); }

    InventoriesManager* _inventoriesManager = nullptr;
};

// Begins to pay only when all parts can be paid together, and stops at the first one that fails. Items come last: a video
// that is closed early or a cancelled purchase costs none.
class ComplexPriceHandler : public PriceHandler {
    REFLECTED(ComplexPriceHandler, PriceHandler)
public:
    ComplexPriceHandler() : PriceHandler(TypeOf<ComplexPrice>()) {}

    Task<bool> CanPurchase(std::shared_ptr<IPrice> price, InventoryPurchaseSource source) override;
    Task<bool> TryPurchase(std::shared_ptr<IPrice> price, InventoryPurchaseSource source) override;

private:
    void Construct(Needs needs) { needs(_purchasesManager); }

    PurchasesManager* _purchasesManager = nullptr;
};

}  // namespace game
