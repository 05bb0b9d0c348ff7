/*
 * Bridges purchases through the store SDK to the game's own grants. TryPurchase keeps one pending
 * purchase in _current and waits on its completion, while the store answers through the listener
 * calls. A delivered transaction is granted in ReceivePurchase after the store's call has
 * returned, and the store is told true only when the transaction is reported again and found
 * committed. Pending purchases are replayed at start, on return to the app and after each grant,
 * so deliveries also arrive with no purchase active.
 */
#include "game/shop/in_app_price_handler.h"

#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "game/publisher_sdk/kelvara_tessik.h"
#include "game/services/events/events.h"
#include "game/services/events/events_manager.h"
#include "game/services/game_manager.h"
#include "game/shop/in_app_transactions.h"
#include "game/shop/purchase_diagnostics.h"

namespace game {
REGISTER(InAppPriceHandler)

void InAppPriceHandler::Construct(EventsManager& events, GameManager& gameManager, InAppTransactions& transactions) {
    _events = &events;
    _transactions = &transactions;
    _subscriptions.Add(events.Subscribe<RestorePurchasesRequestEvent>([] { KelvaraTessik::RestorePurchases(); }));
    _subscriptions.Add(gameManager.OnAppFocus.Subscribe([this](bool hasFocus) {
        if (hasFocus) ReplayPendingPurchases();
    }));
    _subscriptions.Add(gameManager.OnAppPause.Subscribe([this](bool isPaused) {
        if (!isPaused) ReplayPendingPurchases();
    }));
}

void InAppPriceHandler::Initialize() {
    KelvaraTessik::RegisterIAPListener(*this);
    ReplayPendingPurchases();
}

void InAppPriceHandler::ReplayPendingPurchases() { KelvaraPurchasing::SendPendingPurchases(*this); }

// ---- what the player buys now

Task<bool> InAppPriceHandler::CanPurchase(std::shared_ptr<IPrice> price, InventoryPurchaseSource) {
    const std::string& productId = static_cast<const InAppPrice&>(*price).GetProductId();
    co_return !KelvaraTessik::GetLocalizedProductPriceInfo(productId).formattedPrice.empty();
}

Task<bool> InAppPriceHandler::TryPurchase(std::shared_ptr<IPrice> price, InventoryPurchaseSource) {
    if (_current) co_return false;
    const std::string productId = static_cast<const InAppPrice&>(*price).GetProductId();
    if (productId.empty()) {
        Log::Error("[PurchaseProtection] Cannot start a purchase without a product ID.");
        co_return false;
    }
    // Copies share one result: the copy kept in _current ends the wait below.
    const Completion<bool> isPaid;
    _current = Purchase{productId, isPaid};
    // False marks the start; CompleteActivePurchase fires true at the end, paid or not.
    _events->Fire(PurchaseCompleteEvent{false});
    KelvaraTessik::Purchase(Bundle{productId});
    co_return co_await isPaid;
}

void InAppPriceHandler::CompleteActivePurchase(const std::string& productId, bool isPaid) {
    if (!_current || _current->productId != productId) return;
    // _current is emptied before the result is set, so code resumed by it can start the next
    // purchase.
    const Purchase purchase = *std::exchange(_current, std::nullopt);
    purchase.isPaid.Set(isPaid);
    _events->Fire(PurchaseCompleteEvent{true});
}

// ---- what the store tells

bool InAppPriceHandler::OnPurchaseComplete(const ProductReceivedInfo& product) {
    const auto& [productId, transactionId] = product;
    if (transactionId.empty()) {
        Log::Error(DescribePurchase("NoTransactionId", productId, transactionId, false));
        return false;
    }
    if (_transactions->IsCommitted(productId, transactionId)) return true;
    // A replay may report a transaction whose grant is still waiting for the end of the frame; the
    // set keeps it from being started twice.
    if (!_receiving.insert(transactionId).second) {
        Log::Info(DescribePurchase("AlreadyReceiving", productId, transactionId, false));
        return false;
    }
    Log::Info(
        Format("[PurchaseProtection] Store purchase received; productId={0}; transactionId={1}; activePurchase={2}",
               productId, transactionId, _current && _current->productId == productId));
    ReceivePurchase(product).Forget();
    // Not granted yet. For transaction T1 this call answers false, ReceivePurchase commits T1 and
    // replays, and the next call for T1 answers true at the IsCommitted check.
    return false;
}

// Takes the product by value, since the caller's reference may be gone after the wait.
Task<> InAppPriceHandler::ReceivePurchase(ProductReceivedInfo product) {
    co_await EndOfFrame();  // the store's own call returns first
    bool isGranted = false;
    try {
        isGranted = _transactions->Receive(product.ProductId, product.TransactionID);
        if (!isGranted) Log::Error(DescribePurchase("GrantRefused", product.ProductId, product.TransactionID, false));
    } catch (const std::exception&) {
        Log::Error(DescribePurchase("GrantThrew", product.ProductId, product.TransactionID, false));
        Log::Exception();
    }
    // Done after a failure too, so a later replay can try this transaction again.
    _receiving.erase(product.TransactionID);
    if (isGranted) ReplayPendingPurchases();  // now the store can close it
    CompleteActivePurchase(product.ProductId, isGranted);
}

std::string InAppPriceHandler::GetProduct(const ProductReceivedInfo* product) const {
    if (product && !product->ProductId.empty()) return product->ProductId;
    return _current ? _current->productId : "";
}

void InAppPriceHandler::OnPurchaseFailure(PurchaseFailureReason reason, const ProductReceivedInfo* product,
                                          const std::string& description) {
    // Resolved before CompleteActivePurchase, which clears the purchase that GetProduct may fall
    // back on.
    const std::string productId = GetProduct(product);
    CompleteActivePurchase(productId, false);
    Log::Info(DescribePurchase("StoreFailure", productId, product ? product->TransactionID : "", false,
                               Format("; reason={0}; description={1}", GetName(reason), description)));
}

void InAppPriceHandler::OnPurchaseDeferred(const ProductReceivedInfo* product) {
    const std::string productId = GetProduct(product);
    Log::Info(DescribePurchase("Deferred", productId, product ? product->TransactionID : "", false));
    // The wait ends as unpaid; an approval that comes later arrives through OnPurchaseComplete.
    CompleteActivePurchase(productId, false);
}

}  // namespace game
