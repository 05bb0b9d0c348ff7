#pragma once
// What the store reports as paid. Each transaction is granted exactly once, whether the player is waiting for it or it
// comes again after a crash or a restore.
#include "engine/scene/container.h"
#include "game/core/purchase_state.h"
#include "game/devtools/support_report_manager.h"
#include "game/progression/rewards.h"
#include "game/shop/offers_config.h"

namespace game {

class DatabaseManager;
class InventoriesManager;
class ItemsManager;
class OffersManager;
class PurchaseProtection;
class RewardsManager;

class InAppTransactions : public Object, public IInitializable, public IPurchaseState {
    REFLECTED(InAppTransactions, Object, IInitializable, IPurchaseState)
public:
    void Initialize() override;

    // The player is buying the offer in the store. A reward that he gets in place of the offer's own is kept until the
    // store has delivered, over any end of the game.
    void Begin(const OfferData& offer, const std::shared_ptr<IReward>& rewardOverride);
    void End(const OfferData& offer);

    // True when the player has what was paid and it is saved: the store can close the transaction. Otherwise, also after
    // an exception, nothing was granted.
    bool Receive(const std::string& productId, const std::string& transactionId);
    bool IsCommitted(const std::string& productId, const std::string& transactionId) const;

    std::string CapturePurchaseState() const override;
    void RestorePurchaseState(std::string_view state) override;

private:
    struct Transaction {
        std::string ProductId;
        int32_t OfferId = 0;
        bool Completed = false;
        static void Describe(Fields<Transaction>& fields);
    };
    struct RewardItem {
        int32_t ItemId = 0;
        int32_t Amount = 0;
        static void Describe(Fields<RewardItem>& fields);
    };
    using Transactions = Map<std::string, Transaction>;                 // by GetKey
    using RewardOverrides = Map<std::string, std::vector<RewardItem>>;  // by product
    struct Records {
        Transactions transactions;
        RewardOverrides overrides;
        static void Describe(Fields<Records>& fields);
    };
    struct Running {
        Ref<const OfferData> offer;
        std::shared_ptr<IReward> rewardOverride;
    };

    void Construct(DatabaseManager& saves, InventoriesManager& inventories, ItemsManager& items,
                   RewardsManager& rewards, OffersManager& offers, PurchaseProtection& protection,
                   SupportReportManager& support);

    static std::string GetKey(const std::string& productId, const std::string& transactionId);
    const OfferData* FindOffer(const std::string& productId, const std::string& transactionId) const;
    std::shared_ptr<IReward> FindReward(const OfferData& offer, const std::string& productId) const;
    bool IsSupported(const IReward* reward) const;
    bool Grant(const std::shared_ptr<IReward>& reward) const;
    void Record(const std::string& productId, const std::string& transactionId, const OfferData& offer);
    SupportReportManager::Currencies GetCurrencies() const;
    static bool AddItems(const IReward* reward, std::vector<RewardItem>& items);
    void SaveOverrides();

    DatabaseManager* _saves = nullptr;
    const InventoriesManager* _inventories = nullptr;
    const ItemsManager* _items = nullptr;
    RewardsManager* _rewards = nullptr;
    OffersManager* _offers = nullptr;
    PurchaseProtection* _protection = nullptr;
    SupportReportManager* _support = nullptr;

    std::shared_ptr<Records> _records = std::make_shared<Records>();
    Map<std::string, Running> _running;  // by product
    bool _isInitialized = false;
};

}  // namespace game
