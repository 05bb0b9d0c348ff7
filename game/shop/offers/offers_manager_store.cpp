// The half of the offers manager that grants and records what the store reports as paid.
#include <algorithm>
#include <stdexcept>

#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/strings.h"
#include "game/core/attributes/tags.h"
#include "game/items/items_manager.h"
#include "game/items/prices/purchase_protection.h"
#include "game/items/rewards/reward_attributes.h"
#include "game/items/rewards/rewards_manager.h"
#include "game/progression/cases/cases_config.h"
#include "game/services/saves/database_manager.h"
#include "game/services/support_report.h"
#include "game/shop/offers/offers_manager.h"
#include "game/shop/store/purchase_diagnostics.h"
#include "game/shop/store/store_events.h"

namespace game {

namespace {

// Both keys name entries in the save. With a changed key the lookup in LoadInAppRecords finds
// nothing, and the records kept under the former key are no longer read.
constexpr std::string_view TransactionsKey = "Purchases.Transactions";
constexpr std::string_view RewardOverridesKey = "Purchases.RewardOverrides";

// Gives an empty name for a null reward, so the error logs below can name a type without a check
// of their own.
std::string_view GetClassName(const IReward* reward) { return reward ? reward->GetType().name : std::string_view(); }

}  // namespace

void OffersManager::InAppTransaction::Describe(Fields<InAppTransaction>& fields) {
    fields("ProductId", &InAppTransaction::ProductId)("OfferId", &InAppTransaction::OfferId);
    fields("Completed", &InAppTransaction::Completed);
}

// An override is saved as plain pairs of item and amount. Whatever else a reward carries is not
// kept, and RestoreInAppRewardOverride rebuilds it from these two fields.
void OffersManager::StoredRewardItem::Describe(Fields<StoredRewardItem>& fields) {
    fields("ItemId", &StoredRewardItem::ItemId)("Amount", &StoredRewardItem::Amount);
}

// Fills the set of committed keys from the completed records, since the set itself is not saved.
// When the save has no entry, the current map stays in use.
void OffersManager::LoadInAppRecords() {
    if (auto saved = _databaseManager->Find<InAppTransactions>(TransactionsKey)) _inAppTransactions = std::move(saved);
    for (const auto& [key, transaction] : *_inAppTransactions)
        if (transaction.Completed) _committedInAppTransactions.insert(key);
    if (auto saved = _databaseManager->Find<RewardOverrides>(RewardOverridesKey))
        _storedInAppRewardOverrides = std::move(saved);
}

// ---- transactions

std::string OffersManager::GetTransactionKey(const std::string& productId, const std::string& transactionId) {
    // Product "gems" with transaction "T1" gives "gems:T1", so the same transaction id under
    // another product counts as a different purchase.
    return productId + ":" + transactionId;
}

// Asks the set in memory and not the saved records. A transaction whose commit threw after it
// became durable is therefore reported here once ReceiveInAppTransaction has handled it again.
bool OffersManager::IsInAppTransactionCommitted(const std::string& productId, const std::string& transactionId) const {
    return _committedInAppTransactions.contains(GetTransactionKey(productId, transactionId));
}

// Delivers one paid transaction at most once per key. True means it is recorded as complete, also
// when an earlier call did that; false means it was refused before anything was granted. A failure
// during the grant or the commit leaves as an exception, so callers have to expect all three
// outcomes.
Task<bool> OffersManager::ReceiveInAppTransaction(std::string productId, std::string transactionId) {
    const auto diagnose = [&](std::string_view path, bool isRewarded, const std::string& more) {
        Log::Error(DescribePurchase(path, productId, transactionId, isRewarded, more));
    };
    // A blank transaction id would give each purchase of a product the same key, and the second
    // one would pass for already delivered.
    if (IsBlank(transactionId) || !_isInitialized) {
        diagnose("ManagerNotReady", false, Format("; initialized={0}", _isInitialized));
        co_return false;
    }
    const std::string key = GetTransactionKey(productId, transactionId);
    if (_committedInAppTransactions.contains(key)) co_return true;
    if (const InAppTransaction* recorded = _inAppTransactions->Find(key); recorded && recorded->Completed) {
        // Its commit became durable and then failed, so the files still have to catch up.
        _databaseManager->FlushPendingWrites();
        // Comes after the flush, so if the flush throws, the key stays out of the set and the next
        // delivery tries again.
        _committedInAppTransactions.insert(key);
        co_return true;
    }

    // An offer that is being bought right now takes precedence. Without one the transaction is a
    // restored one, and the offer has to be worked out from the product id.
    const OfferData* const* activeOffer = _activeInAppOffers.Find(productId);
    const OfferData* offer = activeOffer ? *activeOffer : ResolveRestoredOffer(productId, transactionId);
    if (!offer) co_return false;
    const std::string offerId = offer->Id().ToText();
    const std::shared_ptr<IReward> reward = GetStoreReward(*offer, productId);
    const std::shared_ptr<IReward> bonus = offer->GetValue<StaticsTag, BonusRewardAttribute>();
    // Read before the grant, because RecordTransaction marks the offer as executed and the answer
    // could then differ.
    const bool wasExecuted = CheckExecution(offer->Id());
    // Checks the reward and the bonus in full before the batch opens, so an unsupported part
    // refuses the delivery while nothing has been handed out. An executed offer skips the check,
    // as it grants nothing.
    if (!wasExecuted && (!IsSupportedStoreReward(reward.get()) || (bonus && !IsSupportedStoreReward(bonus.get())))) {
        diagnose("UnsupportedReward", false, "; offerId=" + offerId);
        co_return false;
    }

    // Has to be taken before the grant: the report and the log below compare it with the balance
    // afterwards.
    const CurrencySnapshot currencyBefore = GetCurrencySnapshot();
    ProtectedPurchase batch(*_protection);
    try {
        // An offer that was already had grants nothing again, but its transaction is still
        // recorded, so a repeated delivery is answered with true.
        if (wasExecuted) {
            diagnose("GrantSkippedOfferExecuted", true, "; offerId=" + offerId);
        } else {
            GrantStoreReward(reward);
            if (bonus) GrantStoreReward(bonus);
        }
        RecordTransaction(key, productId, *offer);
        batch.Commit();
    } catch (...) {
        // Before the commit is durable, the record must go, or the next delivery would take the
        // transaction for complete without a grant. Once durable, the record stays, and the next
        // delivery finds it and flushes the pending writes.
        if (!batch.IsDurable()) _inAppTransactions->Remove(key);
        throw;
    }
    // Reached only when Commit has returned, so the set holds no key whose commit threw.
    _committedInAppTransactions.insert(key);

    const bool isRestored = !_activeInAppOffers.Contains(productId);
    ReportRealMoneyPurchase(productId, currencyBefore, true, isRestored);
    if (isRestored) OnOfferExecuted.Raise(*offer);  // a running TryExecute raises it itself
    Log::Info(
        Format("[PurchaseProtection] Transaction committed; productId={0}; transactionId={1}; offerId={2}; "
               "restored={3}; hardCurrencyBefore={4}; hardCurrencyAfter={5}",
               productId, transactionId, offerId, isRestored, currencyBefore.HardCurrency,
               GetCurrencySnapshot().HardCurrency));
    co_return true;
}

// Picks the offer for a product that no running purchase claims. Two candidates of different types
// are settled by history: while the one-time offer has not been executed it is chosen, afterwards
// the consumable one. No candidate, more than two, or two of the same type give null, and the
// delivery is refused.
const OfferData* OffersManager::ResolveRestoredOffer(const std::string& productId,
                                                     const std::string& transactionId) const {
    std::vector<const OfferData*> candidates = _config->GetInAppOffers(productId);
    if (candidates.size() == 1) return candidates.front();
    // An offer for the first purchase and its repeatable twin may share one product.
    if (candidates.size() != 2 || candidates[0]->Type() == candidates[1]->Type()) {
        Log::Error(DescribePurchase("NoUniqueOffer", productId, transactionId, false,
                                    Format("; candidates={0}", candidates.size())));
        return nullptr;
    }
    // The types differ here, so after the swap the one-time offer is at index 0 and the consumable
    // one at index 1.
    if (candidates[0]->Type() == OfferType::Consumable) std::swap(candidates[0], candidates[1]);
    const bool isFirstExecuted = CheckExecution(candidates[0]->Id());
    const OfferData* offer = candidates[isFirstExecuted ? 1 : 0];
    Log::Info(
        Format("[PurchaseProtection] Restored product resolved by execution state; productId={0}; offerId={1}; "
               "bonusExecuted={2}",
               productId, offer->Id().ToText(), isFirstExecuted));
    return offer;
}

// Looks in three places in order: the override of the running purchase, the latest one in the
// save, then the offer's own reward. It must run before RecordTransaction, which drops the saved
// override.
std::shared_ptr<IReward> OffersManager::GetStoreReward(const OfferData& offer, const std::string& productId) const {
    if (const auto* active = _activeInAppRewardOverrides.Find(productId)) return *active;
    const auto stored = RestoreInAppRewardOverride(productId);
    if (!stored) return GetOfferReward(&offer);
    return IsQuickBoost(offer) ? GetRewardWith(offer, stored) : stored;  // Of a boost, only the rifle cards are stored.
}

// Goes through nested rewards down to their parts. An item needs a known id and an amount of zero
// or more, so 0 passes and -1 does not. A complex reward without parts passes.
bool OffersManager::IsSupportedStoreReward(const IReward* reward) const {
    if (const auto* parts = Cast<ComplexReward>(reward))
        return std::ranges::all_of(parts->Rewards(), [&](const auto& part) {
            // Stops the recursion for a reward that lists itself as a part.
            return part.get() != reward && IsSupportedStoreReward(part.get());
        });
    if (const auto* item = Cast<ItemReward>(reward))
        return item->HasAmount() && item->Amount() >= 0 && _itemsManager->GetItemData(item->ItemId());
    if (Is<TokenReward>(reward) || Is<CaseReward>(reward)) return true;
    Log::Error(Format("[PurchaseProtection] Unsupported IAP reward; type={0}", GetClassName(reward)));
    return false;
}

// Grants the parts one by one in their order. If a later part throws, earlier ones have already
// been handed out, so this has to run inside the batch of ReceiveInAppTransaction.
void OffersManager::GrantStoreReward(const std::shared_ptr<IReward>& reward) {
    if (const auto* parts = Cast<ComplexReward>(reward.get())) {
        for (const auto& part : parts->Rewards()) GrantStoreReward(part);
        return;
    }
    // The grant must be finished when the call returns, because the batch is committed without
    // waiting. The result is read last, after the checks that the task is done and has not failed.
    const Task<bool> grant = _rewardsManager->TryReceive(reward, InventoryRewardSource());
    if (!grant.IsDone() || grant.HasFailed() || !grant.GetResult())
        throw std::logic_error("The store reward was not granted synchronously.");
}

// Puts the executed offer, the transaction and the removal of the override into the caller's open
// batch. Called outside one, these writes would not belong together with the grant.
void OffersManager::RecordTransaction(const std::string& key, const std::string& productId, const OfferData& offer) {
    if (MarkExecuted(offer)) QueueOffers();
    (*_inAppTransactions)[key] = {productId, offer.Id(), true};
    ForgetRewardOverride(productId);
    _databaseManager->ProvideImmediatly(TransactionsKey, {_inAppTransactions, TypeTags::None});
}

void OffersManager::ReportRealMoneyPurchase(const std::string& productId, CurrencySnapshot before, bool isGranted,
                                            bool isRestored) {
    // The balance afterwards is read here, so call this right after the grant. Any currency change
    // in between would be counted as part of the purchase.
    const CurrencySnapshot after = GetCurrencySnapshot();
    _supportReport->RecordRealMoneyPurchase(productId, before.SoftCurrency, after.SoftCurrency, before.HardCurrency,
                                            after.HardCurrency, isGranted, isRestored);
}

// ---- reward overrides
//
// A deferred purchase leaves its offer open, so several purchases of one product may wait for their payment, each with a
// reward of its own. They form a stack: a purchase adds one, and a delivery or a refusal of the store takes the latest.

std::string OffersManager::GetOverrideKey(const std::string& productId, int number) {
    // The first override of "gems" has the key "gems", the second "gems:2", the third "gems:3".
    return number == 1 ? productId : Format("{0}:{1}", productId, number);
}

// Probes the numbers from 1 upwards and stops at the first gap. The numbers must therefore stay
// without gaps: if "gems:2" were removed before "gems:3", the third would no longer be found.
int OffersManager::CountRewardOverrides(const std::string& productId) const {
    int count = 0;
    while (_storedInAppRewardOverrides->Contains(GetOverrideKey(productId, count + 1))) ++count;
    return count;
}

// Takes the highest number, which keeps the sequence whole. With no override the count is 0 and
// the key "gems:0" matches no numbered entry, so nothing is removed or saved.
void OffersManager::ForgetRewardOverride(const std::string& productId) {
    if (_storedInAppRewardOverrides->Remove(GetOverrideKey(productId, CountRewardOverrides(productId))))
        SaveRewardOverrides();
}

void OffersManager::StoreInAppRewardOverride(const std::string& productId, const IReward* rewardOverride) {
    std::vector<StoredRewardItem> items;
    // A reward that isn't made of items with amounts is logged and not stored, without an
    // exception. The test for an empty list is needed because a complex reward without parts
    // collects successfully.
    if (!CollectItems(rewardOverride, items) || items.empty())
        return Log::Error(
            Format("[PurchaseProtection] Reward override cannot be persisted; productId={0}; type={1}. A "
                   "restored transaction will be refused.",
                   productId, GetClassName(rewardOverride)));
    // They must be on the disk before the store opens, so this throws when they can't be saved.
    _protection->TryTogether([&] {
        (*_storedInAppRewardOverrides)[GetOverrideKey(productId, CountRewardOverrides(productId) + 1)] =
            std::move(items);
        SaveRewardOverrides();
        return true;
    });
}

// Appends the items in order and returns false at the first part it can't express. The list may
// then already hold some items, so a caller must not use it after false.
bool OffersManager::CollectItems(const IReward* reward, std::vector<StoredRewardItem>& items) {
    if (const auto* item = Cast<ItemReward>(reward)) {
        items.push_back({item->ItemId(), item->Amount()});
        return item->HasAmount();
    }
    const auto* parts = Cast<ComplexReward>(reward);
    return parts && std::ranges::all_of(parts->Rewards(), [&](const auto& part) {
               return part.get() != reward && CollectItems(part.get(), items);
           });
}

// Reads the latest override without removing it; ForgetRewardOverride does that when the
// transaction is recorded. The result is a ComplexReward even for a single item.
std::shared_ptr<IReward> OffersManager::RestoreInAppRewardOverride(const std::string& productId) const {
    const std::vector<StoredRewardItem>* items =
        _storedInAppRewardOverrides->Find(GetOverrideKey(productId, CountRewardOverrides(productId)));
    if (!items || items->empty()) return nullptr;
    Log::Info(Format("[PurchaseProtection] Reward override restored from the save; productId={0}; items={1}", productId,
                     items->size()));
    std::vector<std::shared_ptr<IReward>> rewards;
    for (const StoredRewardItem& item : *items) rewards.push_back(Make<ItemReward>(item.ItemId, item.Amount));
    return Make<ComplexReward>(std::move(rewards));
}

// Hands over the whole map, with the overrides of all products, after each change.
void OffersManager::SaveRewardOverrides() {
    _databaseManager->ProvideImmediatly(RewardOverridesKey, {_storedInAppRewardOverrides, TypeTags::None});
}

// ---- content that is announced on the event bus, without a transaction

void OffersManager::HandleInAppReceiving(const ReceiveInAppContentEvent& event) {
    // An id without an offer is ignored. The task isn't awaited, so its result reaches nobody
    // here.
    if (const OfferData* offer = _config->GetInAppOfferByID(event.InAppId))
        TryReceiveOfferReward(*offer, event.InAppId).Forget();
}

// The product id is a copy, because the event may be gone by the time the grant finishes. The
// offer is a reference and has to outlive the task.
Task<bool> OffersManager::TryReceiveOfferReward(const OfferData& offer, std::string productId) {
    if (CheckExecution(offer.Id())) co_return false;
    const CurrencySnapshot currencyBefore = GetCurrencySnapshot();
    const bool isGranted = co_await _rewardsManager->TryReceive(GetOfferReward(&offer), InventoryRewardSource());
    // A failed grant is reported too, with its outcome. A blank product id leaves the report out.
    if (!IsBlank(productId)) ReportRealMoneyPurchase(productId, currencyBefore, isGranted, true);
    if (!isGranted) co_return false;
    // Follows a successful grant, so after a failed one the offer can be tried again.
    MarkExecuted(offer);
    ProvideOffersToDatabase();
    co_return true;
}

}  // namespace game
