/*
 * Runs the purchase of an offer from the check to the saved record. TryExecute admits one run at a
 * time and keeps its state in an Execution; Execute then checks, takes the payment, grants the
 * reward and marks the offer, and FinishExecution cleans up however the run ends. Prices made of
 * items go through a ProtectedPurchase, which takes everything back unless it was committed. For a
 * store price the product is registered before the payment and the grant is left to the delivery.
 * Initialize has to load the saved records before the first purchase.
 */
#include "game/shop/offers/offers_manager.h"

#include <algorithm>
#include <optional>

#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/base/scope_guard.h"
#include "engine/base/serializer.h"
#include "game/core/attributes/tags.h"
#include "game/core/ids/constants.h"
#include "game/core/ids/uid_attribute.h"
#include "game/items/equipment/equipments_manager.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/items/item_attributes.h"
#include "game/items/items_manager.h"
#include "game/items/prices/purchase_protection.h"
#include "game/items/prices/purchases_manager.h"
#include "game/items/rewards/rewards_manager.h"
#include "game/progression/cases/cases_manager.h"
#include "game/services/events/events_manager.h"
#include "game/services/game_manager.h"
#include "game/services/saves/database_manager.h"
#include "game/shop/offers/offer_attributes.h"
#include "game/shop/offers/offer_rules.h"
#include "game/shop/store/store_events.h"

namespace game {
REGISTER(Offer)
REGISTER(OffersManager)

Offer::Offer() {
    AddAttribute<StaticsTag, UIDAttribute>();
    AddAttribute<DynamicsTag, ExecutionAttribute>();
}

Offer::Offer(int32_t id, bool isExecuted) {
    AddAttribute<StaticsTag, UIDAttribute>(id);
    SetValue<DynamicsTag, ExecutionAttribute>(isExecuted);
}

bool Offer::IsExecuted() const { return GetValue<DynamicsTag, ExecutionAttribute>(); }

// ---- lifecycle

void OffersManager::Construct(Needs needs, EventsManager& events) {
    needs(_config, _purchasesManager, _rewardsManager, _databaseManager, _gameManager, _casesManager, _itemsManager,
          _inventoriesManager, _equipmentsManager, _supportReport, _rules, _protection);
    _subscriptions.Add(events.Subscribe<ReceiveInAppContentEvent>(
        [this](const ReceiveInAppContentEvent& event) { HandleInAppReceiving(event); }));
}

void OffersManager::Initialize() {
    // The loaded entries move into the existing map, so the shared pointer that the save calls
    // hand to the database stays the same. Without a save the map stays empty.
    if (const auto saved = _databaseManager->Find<Offers>(_config->OffersDatabaseKey())) *_offers = std::move(*saved);
    LoadInAppRecords();
    // Subscribed after the records are loaded, so a recovery that starts from here already sees
    // them.
    _subscriptions.Add(_gameManager->OnAppFocus.Subscribe([this](bool hasFocus) { HandleFocus(hasFocus); }));
    _subscriptions.Add(_gameManager->OnAppPause.Subscribe([this](bool isPaused) { HandlePause(isPaused); }));
    _isInitialized = true;
}

void OffersManager::Dispose() {
    _subscriptions.Unsubscribe();
    RequestPurchaseRecovery = nullptr;
}

void OffersManager::HandleFocus(bool hasFocus) {
    if (hasFocus && RequestPurchaseRecovery) RequestPurchaseRecovery();
}

void OffersManager::HandlePause(bool isPaused) {
    // Coming back can raise both the end of a pause and a new focus, so the callback has to bear
    // being called twice in a row.
    if (!isPaused && RequestPurchaseRecovery) RequestPurchaseRecovery();
}

// The transactions are left out because their record only grows: a transaction that fails removes its own entry.
struct OffersManager::PurchaseState {
    Offers offers;
    RewardOverrides overrides;

    static void Describe(Fields<PurchaseState>& fields) {
        fields("offers", &PurchaseState::offers)("overrides", &PurchaseState::overrides);
    }
};

// Text rather than a copied map, because a copy would share its Offer objects with the live one
// and later changes would show in both.
std::string OffersManager::CapturePurchaseState() const {
    return ToJson(PurchaseState{*_offers, *_storedInAppRewardOverrides});
}

void OffersManager::RestorePurchaseState(std::string_view state) {
    // Both records are parsed before either is replaced, so an exception while parsing leaves the
    // live ones untouched.
    PurchaseState before = FromJson<PurchaseState>(state);
    *_offers = std::move(before.offers);
    *_storedInAppRewardOverrides = std::move(before.overrides);
}

// ---- the catalogue

std::shared_ptr<IReward> OffersManager::GetOfferReward(const OfferData* offer) const {
    return offer ? GetRewardWith(*offer, GetQuickBoostWeaponReward(offer)) : nullptr;
}

std::shared_ptr<IReward> OffersManager::GetRewardWith(const OfferData& offer,
                                                      const std::shared_ptr<IReward>& weapon) const {
    // The pointers are compared, not the contents: GetQuickBoostWeaponReward hands back the
    // authored object itself when nothing has to be swapped, and then the offer's own reward is
    // returned without a copy.
    const std::shared_ptr<IReward> authored = FindWeaponReward(&offer);
    if (!authored || weapon == authored) return offer.Reward();
    // The cast can't fail here, since FindWeaponReward finds cards only inside a ComplexReward.
    // The list is a copy, so the swap leaves the catalogue alone and keeps the order of the
    // rewards.
    std::vector<std::shared_ptr<IReward>> rewards = Cast<ComplexReward>(offer.Reward().get())->Rewards();
    std::ranges::replace(rewards, authored, weapon);
    return Make<ComplexReward>(std::move(rewards));
}

bool OffersManager::IsQuickBoost(const OfferData& offer) {
    return offer.Id() == Constants::QuickBoostOfferId || offer.Id() == Constants::EpicBoostOfferId;
}

// Gives the first item in the list that has a weapon type. A reward that isn't a ComplexReward
// gives none, even if it is a single weapon item.
std::shared_ptr<ItemReward> OffersManager::FindWeaponReward(const OfferData* offer) const {
    const auto* rewards = offer ? Cast<ComplexReward>(offer->Reward().get()) : nullptr;
    if (!rewards) return nullptr;
    for (const auto& reward : rewards->Rewards()) {
        const auto item = Cast<ItemReward>(reward);
        const ItemData* data = item ? _itemsManager->GetItemData(item->ItemId()) : nullptr;
        if (data && data->ContainAttribute<StaticsTag, WeaponTypeAttribute>()) return item;
    }
    return nullptr;
}

// Falls back to the authored cards when no rifle is found or its rarity doesn't fit, so the result
// is none only when the offer has no weapon cards.
std::shared_ptr<ItemReward> OffersManager::GetQuickBoostWeaponReward(const OfferData* offer) const {
    const std::shared_ptr<ItemReward> weapon = FindWeaponReward(offer);
    if (!weapon) return nullptr;
    const int32_t rifleId = _equipmentsManager->GetEquippedItemId(TypeOf<MainWeaponAttribute>());
    const ItemData* rifle = _itemsManager->GetItemData(rifleId);
    const bool hasItsRarity =
        rifle &&
        ((offer->Id() == Constants::EpicBoostOfferId && rifle->ContainAttribute<StaticsTag, EpicRarityAttribute>()) ||
         (offer->Id() == Constants::QuickBoostOfferId && rifle->ContainAttribute<StaticsTag, RareRarityAttribute>()));
    // Only the item changes. If the quick boost holds 20 cards of item 5 and the player uses the
    // rare rifle 8, he gets 20 cards of item 8 with the same placement.
    return hasItsRarity ? Make<ItemReward>(rifleId, weapon->Amount(), weapon->PlacementInfo()) : weapon;
}

bool OffersManager::CanMakeAnOffer(const OfferRef& offerId) const { return _rules->CanMakeAnOffer(offerId); }
bool OffersManager::CanBlackMarketOffer(const OfferRef& offerId) const { return _rules->CanBlackMarketOffer(offerId); }
bool OffersManager::HasUsefulCards(const OfferData& offer) const {
    const auto* caseReward = Cast<CaseReward>(offer.Reward().get());
    return caseReward ? _casesManager->HasUsefulCards(caseReward->CaseId()) : _rules->HasUsefulCards(offer);
}

// ---- offers that can be bought once

bool OffersManager::CheckExecution(int32_t offerId) const {
    const auto* offer = _offers->Find(offerId);
    const OfferData* data = GetOfferData(offerId);
    // The type is read from the catalogue, not from the save: an executed record doesn't block an
    // offer that is consumable now or is no longer listed.
    return offer && *offer && (*offer)->IsExecuted() && data && data->Type() == OfferType::NonConsumable;
}

Task<bool> OffersManager::CheckExecution(const OfferData& offer) const {
    co_return !CheckExecution(offer.Id()) && co_await CanPurchase(offer.Price());
}

void OffersManager::ResetExecution(int32_t offerId) {
    if (_offers->Remove(offerId)) ProvideOffersToDatabase();
}

// Replaces an earlier record of the same offer. The caller has to save it.
bool OffersManager::MarkExecuted(const OfferData& offer) {
    if (offer.Type() != OfferType::NonConsumable) return false;
    (*_offers)[offer.Id()] = Make<Offer>(offer.Id(), true);
    return true;
}

void OffersManager::QueueOffers() { _databaseManager->ProvideByQueue(_config->OffersDatabaseKey(), _offers); }
void OffersManager::ProvideOffersToDatabase() {
    _databaseManager->ProvideImmediatly(_config->OffersDatabaseKey(), _offers);
}

// ---- buying

// The state of one run of TryExecute.
struct OffersManager::Execution {
    // A reference, so the caller must keep the offer alive until the task has ended.
    const OfferData& offer;
    const std::shared_ptr<IReward> rewardOverride;
    const CurrencySnapshot currencyBefore;
    std::optional<std::string> productId = {};      // of a store price
    std::shared_ptr<CaseReward> caseReward = {};    // of a case that is bought with items
    std::unique_ptr<ProtectedPurchase> batch = {};  // of any offer that is bought with items
};

// Videos and the store take their time, and no write batch stays open for that long.
static bool IsPaidWithItems(const std::shared_ptr<IPrice>& price) {
    // Free parts don't count. Items plus a VoidPrice are paid with items; items plus a store price
    // aren't, and neither is a price with no other part than VoidPrice.
    std::vector<std::shared_ptr<IPrice>> parts = GetParts(price);
    std::erase_if(parts, [](const auto& part) { return Is<VoidPrice>(part.get()); });
    return !parts.empty() && std::ranges::all_of(parts, [](const auto& part) { return Is<ItemPrice>(part.get()); });
}

Task<bool> OffersManager::TryExecute(const OfferData* offer, std::shared_ptr<IReward> rewardOverride) {
    ++_executionRequests;
    if (!offer || _isExecutingOffer) co_return false;
    // Set before the first wait, so a second call can't slip in while this one is suspended.
    _isExecutingOffer = true;
    const std::shared_ptr<Execution> execution(new Execution{*offer, std::move(rewardOverride), GetCurrencySnapshot()});
    if (const auto* price = Cast<InAppPrice>(offer->Price().get())) execution->productId = GetInAppProductId(*price);
    // Created only after the flag is set: a refused call returns above and can't clear the flag of
    // the run that is going on.
    const ScopeGuard cleanup([&] { FinishExecution(*execution); });
    try {
        if (!co_await Execute(execution)) co_return false;
    } catch (const std::exception&) {
        // Once the batch is durable the purchase stands, so a later exception is only logged and
        // the result is still true.
        const bool isDurable = execution->batch && execution->batch->IsDurable();
        const std::string offerId = offer->Id().ToText();
        if (isDurable)
            Log::Warning("[PurchaseProtection] Offer committed; file recovery remains pending; offerId=" + offerId);
        else
            Log::Error("[PurchaseProtection] Offer failed; offerId=" + offerId);
        Log::Exception("while buying an offer");
        if (!isDurable) co_return false;
    }
    // Listeners run before the cleanup, so a TryExecute from one of them is still refused.
    OnOfferExecuted.Raise(*offer);
    co_return true;
}

Task<bool> OffersManager::Execute(std::shared_ptr<Execution> execution) {
    auto& [offer, rewardOverride, currencyBefore, productId, caseReward, batch] = *execution;
    // Worked out anew at each call, so without an override a boost follows the rifle that is in
    // use at that moment.
    const auto getReward = [&] { return rewardOverride ? rewardOverride : GetOfferReward(&offer); };
    if (!co_await CheckExecution(offer)) co_return false;

    if (Is<ItemPrice>(offer.Price().get())) caseReward = Cast<CaseReward>(getReward());
    // Checked before the payment, so a case that is unknown or has an amount below 1 costs
    // nothing.
    if (caseReward && (caseReward->Amount() < 1 || !_casesManager->GetCaseData(caseReward->CaseId()))) co_return false;
    // Opened before the payment, so that the payment, the reward and the mark all belong to it.
    if (IsPaidWithItems(offer.Price())) batch = std::make_unique<ProtectedPurchase>(*_protection);
    if (productId) _activeInAppOffers[*productId] = &offer;
    // The payment may be approved much later. A boost then still holds cards of the rifle that the player wears now.
    const std::shared_ptr<IReward> promised =
        !rewardOverride && IsQuickBoost(offer) ? GetQuickBoostWeaponReward(&offer) : rewardOverride;
    // Memory gets the whole reward, but the saved record gets only what was promised: for a boost,
    // its weapon cards without the rest.
    if (productId && promised) {
        _activeInAppRewardOverrides[*productId] = getReward();
        StoreInAppRewardOverride(*productId, promised.get());
    }

    const Task<bool> payment = TryPurchase(offer.Price());
    // Has to be read before the co_await, after which the task is done in any case. A payment that
    // fails after a wait keeps its saved reward, as it may still be approved.
    const bool hasWaited = !payment.IsDone();
    const bool isPaid = co_await payment;
    Log::Info(Format("[Offers] purchased={0}; offerId={1}; override={2}", isPaid, offer.Id().ToText(),
                     rewardOverride != nullptr));
    if (!isPaid) {
        if (productId && promised && !hasWaited) ForgetRewardOverride(*productId);  // The store wasn't even asked.
        co_return false;
    }
    // The store's delivery has already granted the reward of a store price.
    if (!productId && !co_await TryReceive(getReward(), InventoryRewardSource())) co_return false;

    const auto markExecuted = [&] {
        if (MarkExecuted(offer)) QueueOffers();
    };
    if (batch) {
        // The mark comes before the commit, or an offer could be paid for and granted without
        // being recorded as bought.
        markExecuted();
        batch->Commit();
    } else {
        // The player keeps what he got, so a full disk only delays the save.
        _databaseManager->ProvideTogether(markExecuted);
    }
    if (caseReward)
        Log::Info(
            Format("[PurchaseProtection] Case purchase committed; offerId={0}; caseId={1}; hardCurrencyBefore={2}; "
                   "hardCurrencyAfter={3}; caseQueueCount={4}",
                   offer.Id().ToText(), caseReward->CaseId().ToText(), currencyBefore.HardCurrency,
                   GetCurrencySnapshot().HardCurrency, _casesManager->CaseIdToObtainQueue().size()));
    co_return true;
}

void OffersManager::FinishExecution(Execution& execution) {
    // Read before the reset, which destroys the batch. The reset in turn comes before the log, so
    // the case queue is counted after the rollback.
    const bool isRolledBack = execution.batch && !execution.batch->IsDurable();
    execution.batch.reset();
    if (isRolledBack && execution.caseReward)
        Log::Warning(Format("[PurchaseProtection] Case purchase rolled back; offerId={0}; caseQueueCount={1}",
                            execution.offer.Id().ToText(), _casesManager->CaseIdToObtainQueue().size()));
    else if (isRolledBack)
        Log::Warning("[PurchaseProtection] Offer rolled back; offerId=" + execution.offer.Id().ToText());
    if (execution.productId) {
        // Only the entries in memory go. The saved override stays for a delivery that comes after
        // this run.
        _activeInAppOffers.Remove(*execution.productId);
        _activeInAppRewardOverrides.Remove(*execution.productId);
    }
    // Cleared last, so the next offer starts with no batch and no product left over from this one.
    _isExecutingOffer = false;
}

// ---- single prices and rewards

Task<bool> OffersManager::TryPurchase(std::shared_ptr<IPrice> price) {
    const bool isPaid = co_await _purchasesManager->TryPurchase(price);
    // Raised before an offer's batch is committed, so OnPurchased can be followed by a rollback
    // when the reward fails; OnOfferExecuted comes only after success. Without a price there is no
    // event.
    if (price) (isPaid ? OnPurchased : OnPurchaseFailed).Raise(*price);
    co_return isPaid;
}

Task<bool> OffersManager::CanPurchase(std::shared_ptr<IPrice> price) const {
    return _purchasesManager->CanPurchase(std::move(price));
}

std::shared_ptr<IPriceStatus> OffersManager::GetPriceStatus(const IPrice& price) const {
    return _purchasesManager->GetPriceStatus(price);
}

std::shared_ptr<IPriceStatus> OffersManager::GetPriceStatus(const OfferData& offer) const {
    // A free offer has no status, so callers must expect null.
    return offer.Price() ? GetPriceStatus(*offer.Price()) : nullptr;
}

Task<bool> OffersManager::TryReceive(std::shared_ptr<IReward> reward, RewardSource source) {
    // The reward is passed without a move because the event below still needs it.
    const bool isReceived = co_await _rewardsManager->TryReceive(reward, source);
    if (reward) (isReceived ? OnReceived : OnReceiveFailed).Raise(*reward);
    co_return isReceived;
}

Task<bool> OffersManager::CanReceive(std::shared_ptr<IReward> reward, RewardSource source) const {
    return _rewardsManager->CanReceive(std::move(reward), source);
}

std::shared_ptr<IRewardStatus> OffersManager::GetRewardStatus(const IReward& reward, const RewardSource& source) const {
    return _rewardsManager->GetRewardStatus(reward, source);
}

std::shared_ptr<IRewardStatus> OffersManager::GetRewardStatus(const OfferData& offer) const {
    return offer.Reward() ? GetRewardStatus(*offer.Reward(), InventoryRewardSource()) : nullptr;
}

OffersManager::CurrencySnapshot OffersManager::GetCurrencySnapshot() const {
    return {_inventoriesManager->GetItemAmount(Constants::SoftCurrencyId),
            _inventoriesManager->GetItemAmount(Constants::HardCurrencyId)};
}

}  // namespace game
