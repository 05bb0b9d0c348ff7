#pragma once
// The one way to buy, whatever it costs:
//
//     if (co_await _offers->TryExecute(*_offers->GetOfferData(offerId))) ShowReward();
//
// One offer at a time. What is paid with items is bought whole or not at all.
#include "engine/scene/container.h"
#include "engine/tasks/task.h"
#include "game/core/attributable.h"
#include "game/core/purchase_state.h"
#include "game/progression/rewards.h"
#include "game/shop/offers_config.h"

namespace game {

class DatabaseManager;
class EquipmentsManager;
class InAppTransactions;
class ItemsManager;
class PurchaseProtection;
class PurchasesManager;
class RewardsManager;

// What is saved of an offer that can be had once.
class Offer : public Attributable {
    REFLECTED(Offer, Attributable)
public:
    Offer() = default;
    Offer(int32_t id, bool isExecuted);

    bool IsExecuted() const;
};

class OffersManager : public Object, public IInitializable, public IPurchaseState {
    REFLECTED(OffersManager, Object, IInitializable, IPurchaseState)
public:
    Event<const OfferData&> OnOfferExecuted{Failures::Logged};
    Event<const IPrice&> OnPurchased{Failures::Logged};
    Event<const IPrice&> OnPurchaseFailed{Failures::Logged};
    Event<const IReward&> OnReceived{Failures::Logged};
    Event<const IReward&> OnReceiveFailed{Failures::Logged};

    void Initialize() override;

    const OffersConfig& Config() const { return *_config; }
    OfferData* GetOfferData(int32_t offerId) const { return _config->GetData(offerId); }  // or none

    // Pays, grants the reward, or another one in its place, and saves. False when nothing was bought, also while another
    // offer is being bought.
    Task<bool> TryExecute(const OfferData& offer, std::shared_ptr<IReward> rewardOverride = nullptr);

    // Whether the player has had an offer that can be had once.
    bool CheckExecution(int32_t offerId) const;
    // Whether he can have the offer now.
    Task<bool> CheckExecution(const OfferData& offer) const;
    void ResetExecution(int32_t offerId);
    // The offer was had; saves it when it can be had once.
    void SetExecuted(const OfferData& offer);

    // What the offer gives now: a quick boost has cards of the rifle that the player uses, if that is as rare.
    std::shared_ptr<IReward> GetOfferReward(const OfferData& offer) const;
    // Of a quick boost, the rifle cards; none for others.
    std::shared_ptr<ItemReward> GetQuickBoostWeaponReward(const OfferData& offer) const;

    // ---- single prices and rewards, with events; of and for the default inventory unless the source says otherwise

    Task<bool> TryPurchase(std::shared_ptr<IPrice> price);
    Task<bool> CanPurchase(std::shared_ptr<IPrice> price) const;
    std::shared_ptr<IPriceStatus> GetPriceStatus(const IPrice& price) const;
    Task<bool> TryReceive(std::shared_ptr<IReward> reward, RewardSource source);
    Task<bool> CanReceive(std::shared_ptr<IReward> reward, RewardSource source) const;

    std::string CapturePurchaseState() const override;
    void RestorePurchaseState(std::string_view state) override;

private:
    using Offers = Map<int32_t, std::shared_ptr<Offer>>;

    void Construct(OffersConfig& config, DatabaseManager& saves, PurchasesManager& purchases, RewardsManager& rewards,
                   ItemsManager& items, EquipmentsManager& equipments, PurchaseProtection& protection,
                   InAppTransactions& transactions);
    Task<bool> Execute(const OfferData& offer, std::shared_ptr<IReward> rewardOverride);
    Task<bool> BuyInStore(const OfferData& offer, std::shared_ptr<IReward> rewardOverride);
    Task<bool> Buy(const OfferData& offer, std::shared_ptr<IReward> rewardOverride);
    static void LogPurchase(const OfferData& offer, bool isPaid, bool hasOverride);
    std::shared_ptr<ItemReward> FindWeaponReward(const OfferData& offer) const;

    const OffersConfig* _config = nullptr;
    DatabaseManager* _saves = nullptr;
    PurchasesManager* _purchases = nullptr;
    RewardsManager* _rewards = nullptr;
    const ItemsManager* _items = nullptr;
    const EquipmentsManager* _equipments = nullptr;
    PurchaseProtection* _protection = nullptr;
    InAppTransactions* _transactions = nullptr;

    std::shared_ptr<Offers> _offers = std::make_shared<Offers>();
    bool _isExecutingOffer = false;
};

}  // namespace game
