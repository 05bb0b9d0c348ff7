/*
 * Resolves a daily reward to the concrete reward for the player's current claim count. The handler
 * then passes that reward back to the rewards manager with the same source.
 */
#include "game/tasks/daily_reward.h"

#include "engine/base/register.h"
#include "game/tasks/daily_offers_manager.h"

namespace game {

REGISTER(DailyReward)
REGISTER(DailyRewardHandler)

void DailyReward::Describe(Fields<DailyReward>& fields) {
    fields("_defaultReward", &DailyReward::_defaultReward)("_stagedRewards", &DailyReward::_stagedRewards);
}

const std::shared_ptr<IReward>& DailyReward::GetReward() const {
    if (!_dailyOffersManager) throw std::logic_error("a daily reward is used before it has been injected");
    return GetRewardStaged(_dailyOffersManager->RewardsClaimedTotal());
}

const std::shared_ptr<IReward>& DailyReward::GetRewardStaged(int32_t stage) const {
    // With three staged rewards, stages 0 to 2 pick from the list, while -1 and 3 give the
    // default. The signed size keeps the comparison with a signed stage correct.
    return stage >= 0 && stage < std::ssize(_stagedRewards) ? _stagedRewards[stage] : _defaultReward;
}

std::string DailyReward::ToText() const {
    std::string text;
    for (const auto& reward : _stagedRewards)
        if (reward) text += reward->ToText();
    return text;
}

Task<bool> DailyRewardHandler::CanReceive(std::shared_ptr<IReward> reward, RewardSource source) {
    // The cast relies on the handler being constructed for the type DailyReward.
    co_return co_await _rewardsManager->CanReceive(static_cast<const DailyReward&>(*reward).GetReward(), source);
}

Task<bool> DailyRewardHandler::TryReceive(std::shared_ptr<IReward> reward, RewardSource source) {
    _rewardsManager->TryReceive(static_cast<const DailyReward&>(*reward).GetReward(), source).Forget();
    co_return true;
}

}  // namespace game
