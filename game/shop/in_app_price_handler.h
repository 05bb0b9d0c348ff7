#pragma once
// Real money: asks the store for one purchase at a time, and hands over whatever the store delivers, also what was paid
// before a crash, with another device or after a long approval. The store closes a purchase only when it is told that the
// player has it.
#include <optional>
#include <set>
#include <string>

#include "engine/base/event.h"
#include "engine/scene/container.h"
#include "engine/tasks/completion.h"
#include "game/publisher_sdk/purchasing.h"
#include "game/shop/purchases_manager.h"

namespace game {

class EventsManager;
class GameManager;
class InAppTransactions;

class InAppPriceHandler : public PriceHandler, public IInitializable, public IPurchaseListener {
    REFLECTED(InAppPriceHandler, PriceHandler, IInitializable, IPurchaseListener)
public:
    InAppPriceHandler() : PriceHandler(TypeOf<InAppPrice>()) {}

    void Initialize() override;

    // Whether the store sells the product.
    Task<bool> CanPurchase(std::shared_ptr<IPrice> price, InventoryPurchaseSource source) override;
    // Done when the player has what he paid for, or when the store says no.
    Task<bool> TryPurchase(std::shared_ptr<IPrice> price, InventoryPurchaseSource source) override;

    bool OnPurchaseComplete(const ProductReceivedInfo& product) override;
    void OnPurchaseFailure(PurchaseFailureReason reason, const ProductReceivedInfo* product,
                           const std::string& description) override;
    void OnPurchaseDeferred(const ProductReceivedInfo* product) override;

private:
    struct Purchase {
        std::string productId;
        Completion<bool> isPaid;
    };

    void Construct(EventsManager& events, GameManager& gameManager, InAppTransactions& transactions);
    void ReplayPendingPurchases();
    Task<> ReceivePurchase(ProductReceivedInfo product);
    // Only when it is this product that the player waits for.
    void CompleteActivePurchase(const std::string& productId, bool isPaid);
    std::string GetProduct(const ProductReceivedInfo* product) const;

    EventsManager* _events = nullptr;
    InAppTransactions* _transactions = nullptr;
    std::optional<Purchase> _current;
    std::set<std::string> _receiving;  // transactions
    Subscriptions _subscriptions;
};

}  // namespace game
