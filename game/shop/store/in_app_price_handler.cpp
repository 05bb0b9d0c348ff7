/*
 * Turns a price in real money into a store request and waits for the answer. TryPurchase keeps a
 * Completion under the product id and starts the request; the store reports back through the
 * OnPurchase callbacks, which end the wait by way of CompleteActivePurchase. A delivered
 * transaction is first granted in ReceivePurchase and then asked for again, and that second
 * delivery is confirmed by returning true. A delivery that nobody waits for takes the same path
 * and just has no wait to end.
 */
#include "game/shop/store/in_app_price_handler.h"

#include <algorithm>

#include "engine/application.h"
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/base/strings.h"
#include "game/publisher_sdk/kelvara_tessik.h"
#include "game/publisher_sdk/unanswered.h"
#include "game/services/events/events_manager.h"
#include "game/shop/offers/offers_manager.h"
#include "game/shop/store/purchase_diagnostics.h"
#include "game/shop/store/store_events.h"
#include "game/ui/loading/loading_manager.h"

namespace game {
REGISTER(InAppProducts)
REGISTER(InAppPriceHandler)

void InAppProducts::Describe(Fields<InAppProducts>& fields) {
    FIELDS(_androidConsumableInAppIds, _androidNonConsumableInAppIds, _iosConsumableInAppIds);
    FIELDS(_iosNonConsumableInAppIds, _subscriptionInAppIds);
}

bool InAppProducts::Contains(const std::string& productId) const {
    const auto isIn = [&](const std::vector<std::string>& ids) { return std::ranges::count(ids, productId) > 0; };
    return isIn(_androidConsumableInAppIds) || isIn(_androidNonConsumableInAppIds) || isIn(_subscriptionInAppIds);
}

// ---- the start

void InAppPriceHandler::Construct(Needs needs) {
    needs(_products, _eventsManager, _objectResolver);
    needs.IfThere(_loadingManager);
    _subscriptions.Add(
        _eventsManager->Subscribe<RestorePurchasesRequestEvent>([this] { HandleRestorePurchasesRequest(); }));
    _subscriptions.Add(Application::Current().OnQuit.Subscribe([this] { _appExit.Cancel(); }));
}

void InAppPriceHandler::Initialize() {
    // Both starts run side by side and may finish in either order. WaitUntilReady is where their
    // results meet.
    InitializePurchaseDelegate().Forget();
    OnInitializeSuccess().Forget();
}

Task<> InAppPriceHandler::InitializePurchaseDelegate() {
    co_await NextFrame(_appExit.GetToken());
    try {
        _offersManager = &_objectResolver->Get<OffersManager>();
        _offersManager->RequestPurchaseRecovery = [this] { ReplayPendingPurchases().Forget(); };
        // Registered only after _offersManager is set, because the store callbacks use that
        // pointer without a null check.
        KelvaraTessik::RegisterIAPListener(*this);
    } catch (const std::exception&) {
        Log::Error("[PurchaseProtection] Failed to register purchase delegate after container initialization.");
        Log::Exception();
    }
}

Task<> InAppPriceHandler::OnInitializeSuccess() {
    try {
        co_await KelvaraPurchasing::StartOnlineServices("production");
    } catch (const std::exception& error) {
        // After a failed start _isInitialized stays false: TryPurchase goes on refusing, and
        // replays stay in WaitUntilReady until the exit cancels them.
        co_return Log::Error(error.what());
    }
    _isInitialized = true;
    ReplayPendingPurchases().Forget();
}

Task<> InAppPriceHandler::WaitUntilReady() {
    // The order of the tests matters, since _offersManager is null until
    // InitializePurchaseDelegate has resolved it. A missing loading manager counts as ready.
    const auto isReady = [this] {
        return _isInitialized && _offersManager && _offersManager->IsInitialized() &&
               (!_loadingManager || _loadingManager->IsInitialized());
    };
    if (!isReady()) co_await Until(isReady, _appExit.GetToken());
}

Task<> InAppPriceHandler::ReplayPendingPurchases() {
    co_await WaitUntilReady();
    KelvaraPurchasing::SendPendingPurchases(*this);
}

void InAppPriceHandler::HandleRestorePurchasesRequest() { KelvaraTessik::RestorePurchases(); }

// ---- what the player buys now

Task<bool> InAppPriceHandler::CanPurchase(std::shared_ptr<IPrice> price, InventoryPurchaseSource) {
    const auto* inAppPrice = Cast<InAppPrice>(price.get());
    co_return inAppPrice && _products->Contains(inAppPrice->AndroidInAppId());
}

Task<bool> InAppPriceHandler::TryPurchase(std::shared_ptr<IPrice> price, InventoryPurchaseSource) {
    const auto* inAppPrice = Cast<InAppPrice>(price.get());
    // One purchase runs at a time. A call during another purchase gets false at once and leaves
    // the running one untouched, even when both are for the same product.
    if (!_isInitialized || _currentPurchase || !inAppPrice) co_return false;
    const std::string productId = inAppPrice->AndroidInAppId();
    if (IsBlank(productId)) {
        Log::Error("[PurchaseProtection] Cannot start a purchase without a product ID.");
        co_return false;
    }
    // An entry left over for this product is answered with false first. Otherwise the assignment
    // below would replace its Completion, and whoever awaits it would get no answer from the map
    // any more.
    if (EndPurchaseTask(productId, false))
        Log::Warning("[PurchaseProtection] Replaced an unfinished purchase task; productId=" + productId);

    const Completion<bool> answer;
    bool isPaid = false;
    // Both records are made before the request goes out, so a report that arrives while Purchase
    // is still running already finds the waiting task. The map holds a copy of the Completion, and
    // EndPurchaseTask answers through that copy.
    _purchasingTasksMap[productId] = answer;
    _currentPurchase = Purchase{productId};
    try {
        _eventsManager->Fire(PurchaseCompleteEvent{false});
        KelvaraTessik::Purchase(Bundle{productId});
        GiveUpUnanswered(answer, KelvaraTessik::IsStoreOpen).Forget();
        isPaid = co_await answer;
    } catch (const std::exception&) {
        Log::Error("[PurchaseProtection] Purchase request failed; productId=" + productId);
        Log::Exception();
    }
    CompleteActivePurchase(productId, false);  // unless the store's answer has done so
    co_return isPaid;
}

void InAppPriceHandler::CompleteActivePurchase(const std::string& productId, bool isPaid) {
    if (!_currentPurchase || _currentPurchase->id != productId) return;
    // Cleared before the task is answered and the event is fired, so that code which runs in
    // response sees no active purchase. A second report for the same product then stops at the
    // check above, and the event isn't fired twice.
    _currentPurchase.reset();
    EndPurchaseTask(productId, isPaid);
    _eventsManager->Fire(PurchaseCompleteEvent{true});
}

bool InAppPriceHandler::EndPurchaseTask(const std::string& productId, bool isPaid) {
    const Completion<bool>* found = _purchasingTasksMap.Find(productId);
    if (!found) return false;
    // Copied because `found` points into the map and the entry is removed next. The removal comes
    // before Set, so that a waiter which resumes there can register a new task for the product
    // without losing it.
    const Completion<bool> task = *found;
    _purchasingTasksMap.Remove(productId);
    task.Set(isPaid);
    return true;
}

// ---- what the store reports

bool InAppPriceHandler::OnPurchaseComplete(const ProductReceivedInfo& product) {
    const auto& [productId, transactionId] = product;
    if (IsBlank(transactionId)) {
        Log::Error(DescribePurchase("NoTransactionId", productId, transactionId, false));
        return false;
    }
    // True confirms the transaction to the store, so it is returned only for one already
    // committed. A first delivery gets false and is granted in the background. This check has to
    // stand before the one on _receivingTransactions: the redelivery that ReceivePurchase asks for
    // comes while the key is still in that set, and would be turned away there.
    if (_offersManager->IsInAppTransactionCommitted(productId, transactionId)) return true;
    const std::string key = OffersManager::GetTransactionKey(productId, transactionId);
    // The insertion fails when the key is already present, which means that a grant of this
    // transaction is still running. A repeated delivery then doesn't start a second grant beside
    // it.
    if (!_receivingTransactions.insert(key).second) {
        Log::Info(DescribePurchase("AlreadyReceiving", productId, transactionId, false));
        return false;
    }
    Log::Info(
        Format("[PurchaseProtection] Store purchase received; productId={0}; transactionId={1}; activePurchase={2}",
               productId, transactionId, _currentPurchase && _currentPurchase->id == productId));
    ReceivePurchase(product, key).Forget();
    return false;
}

// Both parameters are taken by value, because the coroutine goes on after OnPurchaseComplete has
// returned and its references may be gone.
Task<> InAppPriceHandler::ReceivePurchase(ProductReceivedInfo product, std::string key) {
    const auto describe = [&](std::string_view path) {
        return DescribePurchase(path, product.ProductId, product.TransactionID, false);
    };
    // No frame follows the exit, so the line can't wait for the cancelled wait to end.
    const Subscription onExit = _appExit.GetToken().Subscribe([&] { Log::Info(describe("Cancelled")); });
    try {
        co_await EndOfFrame(_appExit.GetToken());  // the store's own call returns first
        co_await WaitUntilReady();
        const bool isGranted =
            co_await _offersManager->ReceiveInAppTransaction(product.ProductId, product.TransactionID);
        // The store delivers the transaction once more, and this time the handler confirms it.
        if (isGranted) KelvaraPurchasing::SendPendingPurchases(*this);
        CompleteActivePurchase(product.ProductId, isGranted);
        if (!isGranted) Log::Error(describe("GrantRefused"));
    } catch (const Cancelled&) {
        // The store keeps the transaction for the next start.
    } catch (const std::exception&) {
        Log::Error(describe("GrantThrew"));
        Log::Exception();
        // Ends the player's wait with false. The transaction was not confirmed to the store on
        // this path.
        CompleteActivePurchase(product.ProductId, false);
    }
    // Reached after success, refusal, cancellation and a caught error alike. A key left behind
    // would make OnPurchaseComplete turn away later deliveries of a transaction whose grant had
    // failed.
    _receivingTransactions.erase(key);
}

std::string InAppPriceHandler::GetProductId(const ProductReceivedInfo* product) const {
    if (product && !product->ProductId.empty()) return product->ProductId;
    return _currentPurchase ? _currentPurchase->id : "";
}

void InAppPriceHandler::OnPurchaseFailure(PurchaseFailureReason reason, const ProductReceivedInfo* product,
                                          const std::string& description) {
    // Kept as a copy, since the id may come from _currentPurchase, which CompleteActivePurchase
    // resets before the log line is written.
    const std::string productId = GetProductId(product);
    _offersManager->ForgetRewardOverride(productId);
    CompleteActivePurchase(productId, false);
    Log::Info(DescribePurchase("StoreFailure", productId, product ? product->TransactionID : "", false,
                               Format("; reason={0}; description={1}", GetName(reason), description)));
}

void InAppPriceHandler::OnPurchaseDeferred(const ProductReceivedInfo* product) {
    const std::string productId = GetProductId(product);
    Log::Info(DescribePurchase("Deferred", productId, product ? product->TransactionID : "", false));
    // The wait ends with false although the purchase may still be approved. If it is, the
    // transaction arrives through OnPurchaseComplete and is granted without an active purchase.
    // Unlike after a failure, the reward override is not forgotten here.
    CompleteActivePurchase(productId, false);
}

}  // namespace game
