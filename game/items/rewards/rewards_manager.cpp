/*
 * Finds the handler for the class of a reward and leaves both the answer and the granting to it.
 * Construct fills the table that the other methods only read, so it has to come first.
 * GetRewardStatus takes a reference and so needs no null test.
 */
#include "game/items/rewards/rewards_manager.h"

#include "engine/base/register.h"

namespace game {
REGISTER(RewardHandler)
REGISTER(RewardsManager)

Task<bool> RewardHandler::CanReceive(std::shared_ptr<IReward>, RewardSource) { co_return true; }

void RewardsManager::Construct(std::vector<RewardHandler*> handlers) {
    for (RewardHandler* handler : handlers) {
        // Added before Initialize runs, while the handlers later in the list are still absent from
        // the table.
        _handlers.Add(handler->RewardType, *handler);
        handler->Initialize();
    }
}

Task<bool> RewardsManager::CanReceive(std::shared_ptr<IReward> reward, RewardSource source) {
    // The lookup needs the reward, so it is done before std::move empties the pointer.
    RewardHandler* handler = reward ? _handlers.Find(*reward) : nullptr;
    if (!handler) co_return false;
    co_return co_await handler->CanReceive(std::move(reward), source);
}

Task<bool> RewardsManager::TryReceive(std::shared_ptr<IReward> reward, RewardSource source) {
    RewardHandler* handler = reward ? _handlers.Find(*reward) : nullptr;
    if (!handler) co_return false;
    co_return co_await handler->TryReceive(std::move(reward), source);
}

std::shared_ptr<IRewardStatus> RewardsManager::GetRewardStatus(const IReward& reward,
                                                               const RewardSource& source) const {
    RewardHandler* handler = _handlers.Find(reward);
    return handler ? handler->GetRewardStatus(reward, source) : nullptr;
}

}  // namespace game
