#pragma once
// The one way to buy an offer, whatever it costs:
//
//     if (co_await _offers->TryExecute(_offers->GetOfferData(offerId))) ShowReward();
//
// One offer runs at a time. An offer that is paid with items is bought whole or not at all. An offer that is paid with
// money is granted when the store delivers its transaction (offers_manager_store.cpp), exactly once, whether the player
// is still waiting for it or it comes again after a crash or a restore.
#include <functional>
#include <set>

#include "engine/scene/container.h"
#include "engine/tasks/task.h"
#include "game/core/attributes/attributable.h"
#include "game/core/purchase_state.h"
#include "game/items/rewards/rewards.h"
#include "game/shop/offers/offers_config.h"

namespace game {

class CasesManager;
class DatabaseManager;
class EquipmentsManager;
class EventsManager;
class GameManager;
class InventoriesManager;
class ItemsManager;
class OfferRules;
class PurchaseProtection;
class PurchasesManager;
class RewardsManager;
class ISupportReport;
struct ReceiveInAppContentEvent;

// The saved state of an offer that can be bought once.
class Offer : public Attributable {
    REFLECTED(Offer, Attributable)
public:
    Offer();
    explicit Offer(int32_t id, bool isExecuted = false);

    bool IsExecuted() const;
};

class OffersManager : public Object, public IInitializable, public IDisposable, public IPurchaseState {
    REFLECTED(OffersManager, Object, IInitializable, IDisposable, IPurchaseState)
public:
    // The player's coins and gems at one moment.
    struct CurrencySnapshot {
        int32_t SoftCurrency = 0;
        int32_t HardCurrency = 0;
    };

    Event<const OfferData&> OnOfferExecuted{Failures::Logged};
    Event<const IPrice&> OnPurchased{Failures::Logged};
    Event<const IPrice&> OnPurchaseFailed{Failures::Logged};
    Event<const IReward&> OnReceived{Failures::Logged};
    Event<const IReward&> OnReceiveFailed{Failures::Logged};

    void Initialize() override;
    void Dispose() override;
    bool IsInitialized() const { return _isInitialized; }

    // ---- the catalogue

    OfferData* GetOfferData(int32_t offerId) const { return _config->GetOfferByID(offerId); }  // or none
    // What the offer gives now. A quick boost holds cards of the player's rifle when that rifle has the boost's rarity.
    std::shared_ptr<IReward> GetOfferReward(const OfferData* offer) const;
    // The rifle cards among those rewards, or none.
    std::shared_ptr<ItemReward> GetQuickBoostWeaponReward(const OfferData* offer) const;

    // Whether the menu may show one of the timed offers by itself now; offer_rules.h has the rules.
    bool CanMakeAnOffer(const OfferRef& offerId) const;
    bool CanBlackMarketOffer(const OfferRef& offerId) const;
    // False when the offer has cards, or a case with cards, and each of them is at its last level.
    bool HasUsefulCards(const OfferData& offer) const;

    // ---- buying an offer

    // Pays the price, grants the reward (or the override in its place) and saves. The result is false when nothing was
    // bought, also for no offer and while another offer is running.
    Task<bool> TryExecute(const OfferData* offer, std::shared_ptr<IReward> rewardOverride = nullptr);
    bool IsExecutingOffer() const { return _isExecutingOffer; }
    // How often TryExecute has been called, counted before its first wait. A card compares it before and after a click to
    // learn whether a listener buys the offer.
    int CountExecutionRequests() const { return _executionRequests; }
    // These two ask opposite things. With an id: whether the player has already bought this non-consumable offer.
    bool CheckExecution(int32_t offerId) const;
    // With an offer: whether he can buy it now.
    Task<bool> CheckExecution(const OfferData& offer) const;
    void ResetExecution(int32_t offerId);

    // ---- single prices and rewards; they use the default inventory unless a source names another

    Task<bool> TryPurchase(std::shared_ptr<IPrice> price);
    Task<bool> CanPurchase(std::shared_ptr<IPrice> price) const;
    std::shared_ptr<IPriceStatus> GetPriceStatus(const IPrice& price) const;
    std::shared_ptr<IPriceStatus> GetPriceStatus(const OfferData& offer) const;
    Task<bool> TryReceive(std::shared_ptr<IReward> reward, RewardSource source);
    Task<bool> CanReceive(std::shared_ptr<IReward> reward, RewardSource source) const;
    std::shared_ptr<IRewardStatus> GetRewardStatus(const IReward& reward, const RewardSource& source) const;
    std::shared_ptr<IRewardStatus> GetRewardStatus(const OfferData& offer) const;
    CurrencySnapshot GetCurrencySnapshot() const;

    // ---- store transactions

    // The manager calls it when the player comes back to the game. The store's price handler sets it; it may be none.
    std::function<void()> RequestPurchaseRecovery;

    // Grants and records a paid transaction, without waiting. True means that the store may finish it. After false or
    // an exception nothing of it remains, unless its save was already durable: then its next delivery answers true.
    Task<bool> ReceiveInAppTransaction(std::string productId, std::string transactionId);
    // The store has sold nothing, so the latest open purchase of this product loses the reward that was chosen for it.
    void ForgetRewardOverride(const std::string& productId);
    bool IsInAppTransactionCommitted(const std::string& productId, const std::string& transactionId) const;
    static const std::string& GetInAppProductId(const InAppPrice& price) { return price.AndroidInAppId(); }
    static std::string GetTransactionKey(const std::string& productId, const std::string& transactionId);

    std::string CapturePurchaseState() const override;
    void RestorePurchaseState(std::string_view state) override;

private:
    struct InAppTransaction {
        std::string ProductId;
        int32_t OfferId = 0;
        bool Completed = false;
        static void Describe(Fields<InAppTransaction>& fields);
    };
    struct StoredRewardItem {
        int32_t ItemId = 0;
        int32_t Amount = 0;
        static void Describe(Fields<StoredRewardItem>& fields);
    };
    using Offers = Map<int32_t, std::shared_ptr<Offer>>;
    using InAppTransactions = Map<std::string, InAppTransaction>;  // by transaction key
    // One for each purchase that may still be paid; GetOverrideKey has the keys.
    using RewardOverrides = Map<std::string, std::vector<StoredRewardItem>>;
    struct Execution;
    struct PurchaseState;

    void Construct(Needs needs, EventsManager& events);
    void HandleFocus(bool hasFocus);
    void HandlePause(bool isPaused);
    static bool IsQuickBoost(const OfferData& offer);
    std::shared_ptr<ItemReward> FindWeaponReward(const OfferData* offer) const;
    // The offer's reward, with these cards in place of those of its weapon.
    std::shared_ptr<IReward> GetRewardWith(const OfferData& offer, const std::shared_ptr<IReward>& weapon) const;
    // Marks a non-consumable offer as executed, in memory. The result is false for a consumable one.
    bool MarkExecuted(const OfferData& offer);
    void QueueOffers();
    void ProvideOffersToDatabase();

    Task<bool> Execute(std::shared_ptr<Execution> execution);
    void FinishExecution(Execution& execution);

    void LoadInAppRecords();
    const OfferData* ResolveRestoredOffer(const std::string& productId, const std::string& transactionId) const;
    std::shared_ptr<IReward> GetStoreReward(const OfferData& offer, const std::string& productId) const;
    bool IsSupportedStoreReward(const IReward* reward) const;
    void GrantStoreReward(const std::shared_ptr<IReward>& reward);
    void RecordTransaction(const std::string& key, const std::string& productId, const OfferData& offer);
    void ReportRealMoneyPurchase(const std::string& productId, CurrencySnapshot before, bool isGranted,
                                 bool isRestored);
    void StoreInAppRewardOverride(const std::string& productId, const IReward* rewardOverride);
    std::shared_ptr<IReward> RestoreInAppRewardOverride(const std::string& productId) const;
    static std::string GetOverrideKey(const std::string& productId, int number);
    int CountRewardOverrides(const std::string& productId) const;
    static bool CollectItems(const IReward* reward, std::vector<StoredRewardItem>& items);
    void SaveRewardOverrides();
    void HandleInAppReceiving(const ReceiveInAppContentEvent& event);
    Task<bool> TryReceiveOfferReward(const OfferData& offer, std::string productId);

    const OffersConfig* _config = nullptr;
    PurchasesManager* _purchasesManager = nullptr;
    RewardsManager* _rewardsManager = nullptr;
    DatabaseManager* _databaseManager = nullptr;
    GameManager* _gameManager = nullptr;
    const CasesManager* _casesManager = nullptr;
    const ItemsManager* _itemsManager = nullptr;
    const InventoriesManager* _inventoriesManager = nullptr;
    const EquipmentsManager* _equipmentsManager = nullptr;
    ISupportReport* _supportReport = nullptr;
    const OfferRules* _rules = nullptr;
    PurchaseProtection* _protection = nullptr;

    // The three saved records.
    std::shared_ptr<Offers> _offers = std::make_shared<Offers>();
    std::shared_ptr<InAppTransactions> _inAppTransactions = std::make_shared<InAppTransactions>();
    std::shared_ptr<RewardOverrides> _storedInAppRewardOverrides = std::make_shared<RewardOverrides>();

    std::set<std::string> _committedInAppTransactions;
    // The store purchases for which TryExecute is waiting, by product.
    Map<std::string, const OfferData*> _activeInAppOffers;
    Map<std::string, std::shared_ptr<IReward>> _activeInAppRewardOverrides;
    bool _isInitialized = false;
    bool _isExecutingOffer = false;
    int _executionRequests = 0;
    Subscriptions _subscriptions;
};

}  // namespace game
