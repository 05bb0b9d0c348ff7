/*
 * Turns a store delivery into a grant that is recorded by product and transaction, so a repeated
 * delivery finds the record and grants nothing. Begin and End bracket a purchase the player is
 * making and keep its offer and replaced reward in _running; replaced rewards are also saved as
 * plain items. Receive picks the offer and the reward, checks that it can be granted, and passes
 * the grant, the execution mark and the record to PurchaseProtection as one step. Initialize must
 * have loaded the saved records first. One Records object holds all that is captured and restored.
 */
#include "game/shop/in_app_transactions.h"

#include <algorithm>

#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/numbers.h"
#include "engine/base/register.h"
#include "engine/base/serializer.h"
#include "game/core/constants.h"
#include "game/core/tags.h"
#include "game/devtools/support_report_manager.h"
#include "game/items/inventories_manager.h"
#include "game/items/items_manager.h"
#include "game/progression/cases_config.h"
#include "game/progression/reward_attributes.h"
#include "game/progression/rewards_manager.h"
#include "game/services/saves/database_manager.h"
#include "game/shop/offers_manager.h"
#include "game/shop/purchase_diagnostics.h"
#include "game/shop/purchase_protection.h"

namespace game {
REGISTER(InAppTransactions)

namespace {

// Saves are looked up by these names; a changed name would leave existing records unread and let
// old transactions be granted again.
constexpr std::string_view TransactionsKey = "Purchases.Transactions";
constexpr std::string_view OverridesKey = "Purchases.RewardOverrides";

void LogDiagnostic(std::string_view path, const std::string& productId, const std::string& transactionId,
                   bool isRewarded, const std::string& more) {
    Log::Error(DescribePurchase(path, productId, transactionId, isRewarded, more));
}

const InAppPrice* GetInAppPrice(const OfferData& offer) { return Cast<InAppPrice>(offer.Price().get()); }

}  // namespace

void InAppTransactions::Transaction::Describe(Fields<Transaction>& fields) {
    fields("ProductId", &Transaction::ProductId)("OfferId", &Transaction::OfferId);
    fields("Completed", &Transaction::Completed);
}

void InAppTransactions::RewardItem::Describe(Fields<RewardItem>& fields) {
    fields("ItemId", &RewardItem::ItemId)("Amount", &RewardItem::Amount);
}

void InAppTransactions::Records::Describe(Fields<Records>& fields) {
    fields("transactions", &Records::transactions)("overrides", &Records::overrides);
}

void InAppTransactions::Construct(DatabaseManager& saves, InventoriesManager& inventories, ItemsManager& items,
                                  RewardsManager& rewards, OffersManager& offers, PurchaseProtection& protection,
                                  SupportReportManager& support) {
    _saves = &saves;
    _inventories = &inventories;
    _items = &items;
    _rewards = &rewards;
    _offers = &offers;
    _protection = &protection;
    _support = &support;
}

void InAppTransactions::Initialize() {
    if (const auto saved = _saves->Find<Transactions>(TransactionsKey)) _records->transactions = std::move(*saved);
    if (const auto saved = _saves->Find<RewardOverrides>(OverridesKey)) _records->overrides = std::move(*saved);
    // Set last: until the records are loaded, Receive refuses, because a transaction granted
    // earlier would look new.
    _isInitialized = true;
}

// ---- purchases that the player is waiting for

void InAppTransactions::Begin(const OfferData& offer, const std::shared_ptr<IReward>& rewardOverride) {
    const std::string& productId = GetInAppPrice(offer)->GetProductId();
    _running[productId] = {&offer, rewardOverride};
    if (!rewardOverride) return;
    std::vector<RewardItem> items;
    // AddItems may leave a partial list when it fails, so nothing is stored unless the whole
    // reward became items.
    if (!AddItems(rewardOverride.get(), items) || items.empty())
        return Log::Error(
            Format("[PurchaseProtection] Reward override cannot be persisted; productId={0}; type={1}. A "
                   "restored transaction will be refused.",
                   productId, rewardOverride->GetType().name));
    _records->overrides[productId] = std::move(items);
    SaveOverrides();
}

void InAppTransactions::End(const OfferData& offer) { _running.Remove(GetInAppPrice(offer)->GetProductId()); }

// Flattens nested rewards into items and fails on any other kind. A pack of an item reward and
// then a token reward adds the item and still returns false.
bool InAppTransactions::AddItems(const IReward* reward, std::vector<RewardItem>& items) {
    if (const auto* item = Cast<ItemReward>(reward)) {
        items.push_back({item->ItemId(), item->Amount()});
        return true;
    }
    const auto* parts = Cast<ComplexReward>(reward);
    return parts && std::ranges::all_of(parts->Rewards(), [&](const auto& part) {
               return part.get() != reward && AddItems(part.get(), items);
           });
}

void InAppTransactions::SaveOverrides() {
    // Points at the overrides but shares ownership of the whole Records, so the map is not copied
    // here and stays alive as long as the pointer does.
    const std::shared_ptr<RewardOverrides> saved(_records, &_records->overrides);
    _saves->ProvideImmediatly(OverridesKey, {saved, TypeTags::None});
}

// ---- what the store delivers

std::string InAppTransactions::GetKey(const std::string& productId, const std::string& transactionId) {
    // Product gems and transaction T1 give gems:T1, so the same transaction ID under another
    // product is a separate record.
    return productId + ":" + transactionId;
}

bool InAppTransactions::IsCommitted(const std::string& productId, const std::string& transactionId) const {
    const Transaction* transaction = _records->transactions.Find(GetKey(productId, transactionId));
    return transaction && transaction->Completed;
}

bool InAppTransactions::Receive(const std::string& productId, const std::string& transactionId) {
    if (!_isInitialized || transactionId.empty()) {
        LogDiagnostic("ManagerNotReady", productId, transactionId, false, Format("; initialized={0}", _isInitialized));
        return false;
    }
    // A repeat must stop here: once a first-purchase offer is executed, FindOffer would resolve
    // the same transaction to the later offer and grant again.
    if (IsCommitted(productId, transactionId)) return true;
    const OfferData* offer = FindOffer(productId, transactionId);
    if (!offer) return false;

    const std::shared_ptr<IReward> reward = FindReward(*offer, productId);
    const auto* bonus = offer->GetAttribute<StaticsTag, BonusRewardAttribute>();
    const bool wasExecuted = _offers->CheckExecution(offer->Id());
    const std::string offerId = Format("; offerId={0}", offer->Id().ToText());
    // Both rewards are checked before anything is granted. An offer that already counts as
    // executed skips the check, since its rewards are not granted again.
    if (!wasExecuted && (!IsSupported(reward.get()) || (bonus && !IsSupported(bonus->Value().get())))) {
        LogDiagnostic("UnsupportedReward", productId, transactionId, false, offerId);
        return false;
    }
    const auto before = GetCurrencies();
    // The lambda returns false when the bonus fails even though the main reward was given, so the
    // parts have to succeed or fail together.
    const bool isGranted = _protection->TryTogether([&] {
        if (wasExecuted)
            LogDiagnostic("GrantSkippedOfferExecuted", productId, transactionId, true, offerId);
        else if (!Grant(reward) || (bonus && !Grant(bonus->Value())))
            return false;
        // An executed offer still gets here, so its transaction is recorded and the store can
        // close it.
        _offers->SetExecuted(*offer);
        Record(productId, transactionId, *offer);
        return true;
    });
    if (!isGranted) return false;

    // Begin without End marks a purchase in progress, so End must come after Receive or the
    // delivery counts as restored.
    const bool isRestored = !_running.Contains(productId);
    const auto after = GetCurrencies();
    _support->RecordRealMoneyPurchase(productId, before, after, true, isRestored);
    if (isRestored) _offers->OnOfferExecuted.Raise(*offer);
    Log::Info(
        Format("[PurchaseProtection] Transaction committed; productId={0}; transactionId={1}; offerId={2}; "
               "restored={3}; hardCurrencyBefore={4}; hardCurrencyAfter={5}",
               productId, transactionId, offer->Id().ToText(), isRestored, before.HardCurrency, after.HardCurrency));
    return true;
}

void InAppTransactions::Record(const std::string& productId, const std::string& transactionId, const OfferData& offer) {
    _records->transactions[GetKey(productId, transactionId)] = {productId, offer.Id(), true};
    const std::shared_ptr<Transactions> saved(_records, &_records->transactions);
    _saves->ProvideImmediatly(TransactionsKey, {saved, TypeTags::None});
    // An override serves one delivery. It goes after the transaction is recorded, because without
    // it a repeat would grant the offer's own reward.
    if (_records->overrides.Remove(productId)) SaveOverrides();
}

// Prefers the offer being bought, then a lone candidate, then a pair told apart by execution;
// Receive refuses the delivery on null.
const OfferData* InAppTransactions::FindOffer(const std::string& productId, const std::string& transactionId) const {
    if (const Running* running = _running.Find(productId)) return running->offer.Get();
    const std::vector<const OfferData*> offers = _offers->Config().GetInAppOffers(productId);
    if (offers.size() == 1) return offers.front();
    // The first purchase of a product may have an offer of its own.
    const auto first = std::ranges::find_if(offers, [](const OfferData* offer) { return !offer->IsConsumable(); });
    const auto later = std::ranges::find_if(offers, [](const OfferData* offer) { return offer->IsConsumable(); });
    // Only one non-consumable and one consumable offer form a usable pair; no offers, three offers
    // or two consumable ones are refused.
    if (offers.size() != 2 || first == offers.end() || later == offers.end()) {
        LogDiagnostic("NoUniqueOffer", productId, transactionId, false, Format("; candidates={0}", offers.size()));
        return nullptr;
    }
    const bool isFirstExecuted = _offers->CheckExecution((*first)->Id());
    const OfferData* offer = isFirstExecuted ? *later : *first;
    Log::Info(
        Format("[PurchaseProtection] Restored product resolved by execution state; productId={0}; offerId={1}; "
               "bonusExecuted={2}",
               productId, offer->Id().ToText(), isFirstExecuted));
    return offer;
}

std::shared_ptr<IReward> InAppTransactions::FindReward(const OfferData& offer, const std::string& productId) const {
    const Running* running = _running.Find(productId);
    // The reward held in memory comes first; it may be of kinds that could not be saved as items.
    if (running && running->rewardOverride) return running->rewardOverride;
    const std::vector<RewardItem>* items = _records->overrides.Find(productId);
    if (!items) return _offers->GetOfferReward(offer);
    std::vector<std::shared_ptr<IReward>> rewards;
    for (const RewardItem& item : *items) rewards.push_back(Make<ItemReward>(item.ItemId, item.Amount));
    Log::Info(Format("[PurchaseProtection] Reward override restored from the save; productId={0}; items={1}", productId,
                     items->size()));
    // The saved list is flat: a pack of A and a nested pack of B and C comes back as one pack of
    // three.
    return Make<ComplexReward>(std::move(rewards));
}

// Null is unsupported. An empty pack passes, since all_of holds for no parts.
bool InAppTransactions::IsSupported(const IReward* reward) const {
    if (const auto* parts = Cast<ComplexReward>(reward))
        return std::ranges::all_of(parts->Rewards(),
                                   [&](const auto& part) { return part.get() != reward && IsSupported(part.get()); });
    // An amount of 0 passes, -1 does not, and the items manager must know the item.
    if (const auto* item = Cast<ItemReward>(reward)) return item->Amount() >= 0 && _items->GetItemData(item->ItemId());
    if (Is<TokenReward>(reward) || Is<CaseReward>(reward)) return true;
    Log::Error(Format("[PurchaseProtection] Unsupported IAP reward; type={0}", reward ? reward->GetType().name : ""));
    return false;
}

bool InAppTransactions::Grant(const std::shared_ptr<IReward>& reward) const {
    return _rewards->TryReceive(reward, InventoryRewardSource()).GetResult();
}

SupportReportManager::Currencies InAppTransactions::GetCurrencies() const {
    return {_inventories->GetItemAmount(Constants::SoftCurrencyId),
            _inventories->GetItemAmount(Constants::HardCurrencyId)};
}

std::string InAppTransactions::CapturePurchaseState() const { return ToJson(*_records); }
// Assigns into the existing Records instead of replacing it, so pointers made by Record and
// SaveOverrides keep showing the current maps.
void InAppTransactions::RestorePurchaseState(std::string_view state) { *_records = FromJson<Records>(state); }

}  // namespace game
