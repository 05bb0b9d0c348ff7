#pragma once
// Grants rewards: the way everything reaches the player.
//
//     co_await _rewards->TryReceive(offer.GetReward(), InventoryRewardSource());
//
// Each class of rewards has a handler that knows how. They are registered with the container.
#include <vector>

#include "engine/tasks/task.h"
#include "game/core/class_handlers.h"
#include "game/items/rewards/reward.h"

namespace game {

// Grants the rewards of one class; gets no others.
class RewardHandler : public Object {
    REFLECTED(RewardHandler, Object)
public:
    explicit RewardHandler(const Type& rewardType) : RewardType(rewardType) {}

    const Type& RewardType;

    // The rewards manager calls it once, when it is built; other services may not be initialised yet.
    virtual void Initialize() {}
    // What a screen shows beside the reward, if there is anything.
    virtual std::shared_ptr<IRewardStatus> GetRewardStatus(const IReward& /*reward*/, const RewardSource& /*source*/) {
        return nullptr;
    }
    virtual Task<bool> CanReceive(std::shared_ptr<IReward> reward, RewardSource source);
    virtual Task<bool> TryReceive(std::shared_ptr<IReward> reward, RewardSource source) = 0;
};

class RewardsManager : public Object {
    REFLECTED(RewardsManager, Object)
public:
    // Each returns false or none for a reward that nobody handles, and for none.
    Task<bool> CanReceive(std::shared_ptr<IReward> reward, RewardSource source);
    Task<bool> TryReceive(std::shared_ptr<IReward> reward, RewardSource source);
    std::shared_ptr<IRewardStatus> GetRewardStatus(const IReward& reward, const RewardSource& source) const;

private:
    void Construct(std::vector<RewardHandler*> handlers);

    ClassHandlers<RewardHandler> _handlers;
};

}  // namespace game
