#pragma once
#include "game/shop/purchases_manager.h"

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
    void Construct(InventoriesManager& inventories);

    InventoriesManager* _inventories = nullptr;
};

// Begins to pay only when all parts can be paid together, and stops at the first one that fails.
class ComplexPriceHandler : public PriceHandler {
    REFLECTED(ComplexPriceHandler, PriceHandler)
public:
    ComplexPriceHandler() : PriceHandler(TypeOf<ComplexPrice>()) {}

    Task<bool> CanPurchase(std::shared_ptr<IPrice> price, InventoryPurchaseSource source) override;
    Task<bool> TryPurchase(std::shared_ptr<IPrice> price, InventoryPurchaseSource source) override;

private:
    void Construct(PurchasesManager& purchases);

    PurchasesManager* _purchases = nullptr;
};

}  // namespace game
