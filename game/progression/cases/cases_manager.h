#pragma once
// Loot cases that the player has won or bought, and what comes out of them.
//
//     const CaseRef next = cases.CaseIdToObtainQueue().front();
//     const auto rewards = cases.OpenCaseSpecific(next);          // cards, coins and gems, which the player has now
//     cases.RemoveCaseFromQueue(next);
//
// The experience and the token of a case are granted by whoever opens it: PopupsController::TryOpenCase.
#include "engine/base/event.h"
#include "engine/scene/container.h"
#include "game/core/purchase_state.h"
#include "game/items/rewards/rewards_manager.h"
#include "game/progression/cases/cases_config.h"

namespace game {

class ArenaManager;
class DatabaseManager;
class InventoriesManager;
class ItemData;
class ItemsManager;
class LeaguesManager;
class TokensManager;
class UpgradeManager;

class CasesManager : public Object, public IInitializable, public IPurchaseState {
    REFLECTED(CasesManager, Object, IInitializable, IPurchaseState)
public:
    using Rewards = std::vector<std::shared_ptr<IReward>>;

    Event<int32_t> OnCaseOpened{Failures::Logged};  // (case)

    void Initialize() override;

    CaseData* GetCaseData(int32_t caseId) const { return _config->GetData(caseId); }  // or none
    // False when all cards that the case may hold are at their last level.
    bool HasUsefulCards(int32_t caseId) const;

    // Oldest first.
    const std::vector<CaseRef>& CaseIdToObtainQueue() const { return *_queue; }
    // Whoever changes the queue in place, to take a purchase back, saves nothing by it.
    std::vector<CaseRef>& CaseIdToObtainQueue() { return *_queue; }
    void AddCaseToQueue(const CaseRef& caseId);
    void RemoveCaseFromQueue(const CaseRef& caseId);  // the oldest one of its kind

    // Grants what is in the case and returns it: cards, then coins, then gems. Empty when there is no such case.
    Rewards OpenCaseSpecific(int32_t caseId);
    // The same for single cards, which may come several times.
    Rewards OpenPurchasedCase(int32_t caseId);
    // Both maps have an entry for each case of the config.
    const Map<int32_t, int32_t>& CasesOpeningsCounts() const { return *_openings; }
    const Map<int32_t, CaseDropDatas>& DropWeights() const { return *_dropWeights; }

    std::string CapturePurchaseState() const override;  // the queue
    void RestorePurchaseState(std::string_view state) override;

    // Brings the rewards to this many items together, each in proportion.
    static void ScaleToLimit(const std::vector<std::shared_ptr<ItemReward>>& rewards, int32_t total);

private:
    using Cards = std::vector<std::shared_ptr<ItemReward>>;

    void Construct(Needs needs) {
        needs(_config, _databaseManager, _rewardsManager, _arenaManager, _itemsManager, _inventoriesManager,
              _leaguesManager, _upgradeManager, _tokensManager);
    }
    void LoadQueue();
    void SaveQueue();
    void LoadOpenings();
    void SaveOpenings();

    Cards DrawCards(const CaseData& data) const;
    static Rewards GenerateRewardsRepeating(const CaseData& data);
    void RandomizeFromPool(Cards& cards, CaseDropData& drawnPool, const CaseData& data) const;
    bool IsUseful(const CaseDropData& pool) const;
    CaseDropData& GetUsefulPool(CaseDropData& pool, const CaseData& data) const;
    int32_t GetStackSize(const CaseDropData& pool) const;
    void AddCurrencies(Rewards& rewards, const CaseData& data) const;
    void Finish(int32_t caseId, const Rewards& rewards);

    bool TotalAllowed(const ItemData& item, const CaseData& data) const;
    bool AllowedByArea(const ItemData& item) const;
    bool AllowedByUpgradeLevel(const ItemData& item) const;
    bool AllowedByTutorial(const ItemData& item) const;

    const CasesConfig* _config = nullptr;
    DatabaseManager* _databaseManager = nullptr;
    RewardsManager* _rewardsManager = nullptr;
    const ArenaManager* _arenaManager = nullptr;
    const ItemsManager* _itemsManager = nullptr;
    const InventoriesManager* _inventoriesManager = nullptr;
    const LeaguesManager* _leaguesManager = nullptr;
    const UpgradeManager* _upgradeManager = nullptr;
    const TokensManager* _tokensManager = nullptr;

    std::shared_ptr<std::vector<CaseRef>> _queue = std::make_shared<std::vector<CaseRef>>();
    std::shared_ptr<Map<int32_t, int32_t>> _openings = std::make_shared<Map<int32_t, int32_t>>();
    // The pools of the config itself: draws change their weights for the rest of the run.
    std::shared_ptr<Map<int32_t, CaseDropDatas>> _dropWeights = std::make_shared<Map<int32_t, CaseDropDatas>>();
};

// Puts as many cases into the queue as the reward says.
class CaseRewardHandler : public RewardHandler {
    REFLECTED(CaseRewardHandler, RewardHandler)
public:
    CaseRewardHandler() : RewardHandler(TypeOf<CaseReward>()) {}

    Task<bool> CanReceive(std::shared_ptr<IReward> reward, RewardSource source) override;
    Task<bool> TryReceive(std::shared_ptr<IReward> reward, RewardSource source) override;

private:
    void Construct(Needs needs) { needs(_casesManager); }

    CasesManager* _casesManager = nullptr;
};

}  // namespace game
