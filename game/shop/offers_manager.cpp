/*
 * Runs a purchase from the check to the saved result. TryExecute lets one offer through at a time,
 * asks CheckExecution, and then pays through BuyInStore for a store price or through Buy for the
 * rest. Both pay with TryPurchase, and Buy also grants the reward and marks the offer. The map of
 * executed offers is shared by the checks, the saves and the captured purchase state, so
 * Initialize has to load it before anything is bought.
 */
#include "game/shop/offers_manager.h"

#include <algorithm>

#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/base/serializer.h"
#include "game/core/constants.h"
#include "game/core/tags.h"
#include "game/core/uid_attribute.h"
#include "game/items/equipments_manager.h"
#include "game/items/item_attributes.h"
#include "game/items/items_manager.h"
#include "game/progression/rewards_manager.h"
#include "game/services/saves/database_manager.h"
#include "game/shop/in_app_transactions.h"
#include "game/shop/offer_attributes.h"
#include "game/shop/purchase_protection.h"
#include "game/shop/purchases_manager.h"

namespace game {
REGISTER(Offer)
REGISTER(OffersManager)

Offer::Offer(int32_t id, bool isExecuted) {
    AddAttribute<StaticsTag, UIDAttribute>(id);
    SetValue<DynamicsTag, ExecutionAttribute>(isExecuted);
}

bool Offer::IsExecuted() const {
    const auto* execution = GetAttribute<DynamicsTag, ExecutionAttribute>();
    return execution && execution->Value();
}

void OffersManager::Construct(OffersConfig& config, DatabaseManager& saves, PurchasesManager& purchases,
                              RewardsManager& rewards, ItemsManager& items, EquipmentsManager& equipments,
                              PurchaseProtection& protection, InAppTransactions& transactions) {
    _config = &config;
    _saves = &saves;
    _purchases = &purchases;
    _rewards = &rewards;
    _items = &items;
    _equipments = &equipments;
    _protection = &protection;
    _transactions = &transactions;
}

void OffersManager::Initialize() {
    // Fills the existing map instead of replacing the pointer. Without a save it stays empty.
    if (const auto saved = _saves->Find<Offers>(_config->OffersDatabaseKey())) *_offers = std::move(*saved);
}

// Captures the whole map. Restoring replaces it, so an offer marked after the capture is unmarked
// again.
std::string OffersManager::CapturePurchaseState() const { return ToJson(*_offers); }
void OffersManager::RestorePurchaseState(std::string_view state) { *_offers = FromJson<Offers>(state); }

// ---- what was bought already

bool OffersManager::CheckExecution(int32_t offerId) const {
    // Needs both an executed record and a config entry that is not consumable. An offer recorded
    // as executed that the config now calls consumable gives false, as does an unknown id.
    const auto* offer = _offers->Find(offerId);
    const OfferData* data = GetOfferData(offerId);
    return offer && *offer && (*offer)->IsExecuted() && data && !data->IsConsumable();
}

// The price is not asked about when the offer was already had.
Task<bool> OffersManager::CheckExecution(const OfferData& offer) const {
    co_return !CheckExecution(offer.Id()) && co_await CanPurchase(offer.Price());
}

void OffersManager::ResetExecution(int32_t offerId) {
    if (_offers->Remove(offerId)) _saves->ProvideImmediatly(_config->OffersDatabaseKey(), _offers);
}

// Consumable offers leave no record, so they can be bought again.
void OffersManager::SetExecuted(const OfferData& offer) {
    if (offer.IsConsumable()) return;
    (*_offers)[offer.Id()] = Make<Offer>(offer.Id(), true);
    _saves->ProvideByQueue(_config->OffersDatabaseKey(), _offers);
}

// ---- buying

Task<bool> OffersManager::TryExecute(const OfferData& offer, std::shared_ptr<IReward> rewardOverride) {
    // The flag is set before the first wait, so a second call during a slow payment gets false at
    // once.
    if (_isExecutingOffer) co_return false;
    _isExecutingOffer = true;
    // A shared_ptr runs its deleter even for a null pointer, so the flag is cleared on each way
    // out, exceptions included. It is created after the check above, or a refused call would clear
    // the flag of the running one.
    const std::shared_ptr<void> end(nullptr, [this](void*) { _isExecutingOffer = false; });
    try {
        if (!co_await CheckExecution(offer)) co_return false;
        const bool isInApp = Is<InAppPrice>(offer.Price().get());
        if (!co_await (isInApp ? BuyInStore(offer, rewardOverride) : Buy(offer, rewardOverride))) co_return false;
        OnOfferExecuted.Raise(offer);
        co_return true;
    } catch (const std::exception&) {
        Log::Error(Format("[PurchaseProtection] Offer failed; offerId={0}", offer.Id().ToText()));
        Log::Exception();
        co_return false;
    }
}

// The store's delivery grants the reward, before the payment counts as done.
Task<bool> OffersManager::BuyInStore(const OfferData& offer, std::shared_ptr<IReward> rewardOverride) {
    _transactions->Begin(offer, rewardOverride);
    // Ends the transaction also when the payment throws.
    const std::shared_ptr<void> end(nullptr, [&](void*) { _transactions->End(offer); });
    const bool isPaid = co_await TryPurchase(offer.Price());
    LogPurchase(offer, isPaid, rewardOverride != nullptr);
    co_return isPaid;
}

Task<bool> OffersManager::Buy(const OfferData& offer, std::shared_ptr<IReward> rewardOverride) {
    // A video takes its time; items are taken in one step with what they buy.
    const std::vector<std::shared_ptr<IPrice>> parts = GetParts(offer.Price());
    // One part that takes time makes the whole price wait: items together with a video are paid
    // before the joint step. An empty list counts as paid at once.
    const bool isPaidAtOnce = std::ranges::all_of(
        parts, [](const auto& part) { return Is<ItemPrice>(part.get()) || Is<VoidPrice>(part.get()); });
    if (!isPaidAtOnce) {
        // Has to happen out here, because the function given to TryTogether is not a coroutine and
        // can't wait.
        const bool isPaid = co_await TryPurchase(offer.Price());
        LogPurchase(offer, isPaid, rewardOverride != nullptr);
        if (!isPaid) co_return false;
    }
    co_return _protection->TryTogether([&] {
        if (isPaidAtOnce) {
            // Reads the result without waiting, which relies on item and void prices being
            // finished when the call returns.
            const bool isPaid = TryPurchase(offer.Price()).GetResult();
            LogPurchase(offer, isPaid, rewardOverride != nullptr);
            if (!isPaid) return false;
        }
        const auto reward = rewardOverride ? rewardOverride : GetOfferReward(offer);
        // The grant must finish at once too. When it fails, the offer is not marked as executed.
        if (!TryReceive(reward, InventoryRewardSource()).GetResult()) return false;
        SetExecuted(offer);
        return true;
    });
}

void OffersManager::LogPurchase(const OfferData& offer, bool isPaid, bool hasOverride) {
    Log::Info(Format("[Offers] purchased={0}; offerId={1}; override={2}", isPaid, offer.Id().ToText(), hasOverride));
}

// ---- rewards

std::shared_ptr<IReward> OffersManager::GetOfferReward(const OfferData& offer) const {
    const std::shared_ptr<ItemReward> weapon = FindWeaponReward(offer);
    const std::shared_ptr<ItemReward> swapped = GetQuickBoostWeaponReward(offer);
    // The same pointer comes back when nothing is swapped, and null equals null for an offer
    // without a weapon. Past this line the reward is therefore known to be a ComplexReward, and
    // the cast below can't give null.
    if (swapped == weapon) return offer.Reward();
    // Works on a copy of the list, so the reward in the config keeps its own weapon.
    std::vector<std::shared_ptr<IReward>> rewards = Cast<ComplexReward>(offer.Reward().get())->Rewards();
    std::ranges::replace(rewards, std::shared_ptr<IReward>(weapon), std::shared_ptr<IReward>(swapped));
    return Make<ComplexReward>(std::move(rewards));
}

std::shared_ptr<ItemReward> OffersManager::FindWeaponReward(const OfferData& offer) const {
    const auto* rewards = Cast<ComplexReward>(offer.Reward().get());
    if (!rewards) return nullptr;
    // Takes the first direct part that is a weapon; parts inside a nested reward are not searched.
    for (const auto& reward : rewards->Rewards()) {
        const auto item = Cast<ItemReward>(reward);
        const ItemData* data = item ? _items->GetItemData(item->ItemId()) : nullptr;
        if (data && data->ContainAttribute<StaticsTag, WeaponTypeAttribute>()) return item;
    }
    return nullptr;
}

std::shared_ptr<ItemReward> OffersManager::GetQuickBoostWeaponReward(const OfferData& offer) const {
    const std::shared_ptr<ItemReward> weapon = FindWeaponReward(offer);
    const int32_t usedId = _equipments->GetEquippedItemId(TypeOf<MainWeaponAttribute>());
    const ItemData* used = _items->GetItemData(usedId);
    // The rarity must match the boost: with an epic boost and a rare main weapon, the offer keeps
    // its own weapon.
    const bool isAsRare =
        used &&
        ((offer.Id() == Constants::EpicBoostOfferId && used->ContainAttribute<StaticsTag, EpicRarityAttribute>()) ||
         (offer.Id() == Constants::QuickBoostOfferId && used->ContainAttribute<StaticsTag, RareRarityAttribute>()));
    // Only the item id changes. An offer of 20 cards gives 20 cards of the used weapon, with the
    // same placement.
    return weapon && isAsRare ? Make<ItemReward>(usedId, weapon->Amount(), weapon->Placement()) : weapon;
}

// ---- single prices and rewards

Task<bool> OffersManager::TryPurchase(std::shared_ptr<IPrice> price) {
    const bool isPaid = co_await _purchases->TryPurchase(price);
    // Without a price there is nothing to pass to the events, so neither is raised; the result is
    // still returned.
    if (price) (isPaid ? OnPurchased : OnPurchaseFailed).Raise(*price);
    co_return isPaid;
}

Task<bool> OffersManager::CanPurchase(std::shared_ptr<IPrice> price) const {
    return _purchases->CanPurchase(std::move(price));
}

std::shared_ptr<IPriceStatus> OffersManager::GetPriceStatus(const IPrice& price) const {
    return _purchases->GetPriceStatus(price);
}

Task<bool> OffersManager::TryReceive(std::shared_ptr<IReward> reward, RewardSource source) {
    const bool isReceived = co_await _rewards->TryReceive(reward, source);
    // As with prices, a null reward raises no event.
    if (reward) (isReceived ? OnReceived : OnReceiveFailed).Raise(*reward);
    co_return isReceived;
}

Task<bool> OffersManager::CanReceive(std::shared_ptr<IReward> reward, RewardSource source) const {
    return _rewards->CanReceive(std::move(reward), source);
}

}  // namespace game
