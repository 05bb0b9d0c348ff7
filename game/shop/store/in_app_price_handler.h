#pragma once
// Pays prices in real money. The handler asks the store for one purchase at a time and hands every delivered
// transaction to the offers manager, also one that was paid before a crash, on another device or after a long approval.
// The store finishes a transaction only when the handler confirms it, and the handler confirms only what is saved.
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "engine/base/event.h"
#include "engine/content/asset.h"
#include "engine/tasks/completion.h"
#include "game/items/prices/purchases_manager.h"
#include "game/publisher_sdk/purchasing.h"

namespace game {

class EventsManager;
class LoadingManager;
class OffersManager;

// The products that the game sells: content/configs/in_app_products.json.
class InAppProducts : public Asset {
    REFLECTED(InAppProducts, Asset)
    static void Describe(Fields<InAppProducts>& fields);

public:
    // The game uses the Android ids on every platform.
    bool Contains(const std::string& productId) const;

private:
    std::vector<std::string> _androidConsumableInAppIds;
    std::vector<std::string> _androidNonConsumableInAppIds;
    std::vector<std::string> _iosConsumableInAppIds;
    std::vector<std::string> _iosNonConsumableInAppIds;
    std::vector<std::string> _subscriptionInAppIds;
};

class InAppPriceHandler : public PriceHandler, public IPurchaseListener {
    REFLECTED(InAppPriceHandler, PriceHandler, IPurchaseListener)
public:
    InAppPriceHandler() : PriceHandler(TypeOf<InAppPrice>()) {}

    void Initialize() override;

    // Whether the game sells the product.
    Task<bool> CanPurchase(std::shared_ptr<IPrice> price, InventoryPurchaseSource source) override;
    // Ends when the player has what he paid for, or when the store says no or nothing at all.
    Task<bool> TryPurchase(std::shared_ptr<IPrice> price, InventoryPurchaseSource source) override;

    bool OnPurchaseComplete(const ProductReceivedInfo& product) override;
    void OnPurchaseFailure(PurchaseFailureReason reason, const ProductReceivedInfo* product,
                           const std::string& description) override;
    void OnPurchaseDeferred(const ProductReceivedInfo* product) override;

private:
    struct Purchase {
        std::string id;  // of the product
    };

    // A game without a loading manager has no first scenes to wait for.
    void Construct(Needs needs);
    Task<> InitializePurchaseDelegate();
    Task<> OnInitializeSuccess();
    Task<> WaitUntilReady();
    Task<> ReplayPendingPurchases();
    void HandleRestorePurchasesRequest();
    Task<> ReceivePurchase(ProductReceivedInfo product, std::string key);
    // Does nothing unless the player is waiting for this product.
    void CompleteActivePurchase(const std::string& productId, bool isPaid);
    // Lets TryPurchase of this product answer. The result is false when none is waiting.
    bool EndPurchaseTask(const std::string& productId, bool isPaid);
    // The product of the store's report, or else that of the active purchase; empty when there is neither.
    std::string GetProductId(const ProductReceivedInfo* product) const;

    const InAppProducts* _products = nullptr;
    EventsManager* _eventsManager = nullptr;
    const LoadingManager* _loadingManager = nullptr;
    Container* _objectResolver = nullptr;
    OffersManager* _offersManager = nullptr;  // none in the first frame: it needs this handler to be built

    bool _isInitialized = false;  // the store's services have started
    std::optional<Purchase> _currentPurchase;
    Map<std::string, Completion<bool>> _purchasingTasksMap;  // by product
    std::set<std::string> _receivingTransactions;            // their keys
    CancelSource _appExit;
    Subscriptions _subscriptions;
};

}  // namespace game
