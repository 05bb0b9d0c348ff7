#pragma once
#include <vector>

#include "game/items/rewards/rewards_manager.h"

namespace game {

class DailyOffersManager;

// This reward depends on how many daily rewards the player has claimed so far. Its owner has it injected.
class DailyReward : public IReward {
    REFLECTED(DailyReward, IReward)
    static void Describe(Fields<DailyReward>& fields);

public:
    const std::shared_ptr<IReward>& GetReward() const;
    // Returns the default reward when there is no such stage.
    const std::shared_ptr<IReward>& GetRewardStaged(int32_t stage) const;
    std::string ToText() const override;

private:
    void Construct(Needs needs) { needs(_dailyOffersManager); }

    std::shared_ptr<IReward> _defaultReward;
    std::vector<std::shared_ptr<IReward>> _stagedRewards;
    const DailyOffersManager* _dailyOffersManager = nullptr;
};

// The handler starts the grant of the current stage and returns true without waiting for its result.
class DailyRewardHandler : public RewardHandler {
    REFLECTED(DailyRewardHandler, RewardHandler)
public:
    DailyRewardHandler() : RewardHandler(TypeOf<DailyReward>()) {}

    Task<bool> CanReceive(std::shared_ptr<IReward> reward, RewardSource source) override;
    Task<bool> TryReceive(std::shared_ptr<IReward> reward, RewardSource source) override;

private:
    void Construct(Needs needs) { needs(_rewardsManager); }

    RewardsManager* _rewardsManager = nullptr;
};

}  // namespace game
