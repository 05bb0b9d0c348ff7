#pragma once
// What the game gives: authored in configs or made by code, granted by the rewards manager (rewards_manager.h).
#include <memory>
#include <variant>

#include "engine/base/type.h"
#include "game/names.h"

namespace game {

class IReward : public Object {
    REFLECTED(IReward, Object)
};

// How a screen shows a reward.
class IRewardStatus : public Object {
    REFLECTED(IRewardStatus, Object)
};

// ---- what a reward is for, or where it goes

struct InventoryRewardSource {
    int32_t InventoryId = 0;  // 0: the default one
};
struct ProgressRewardSource {
    int32_t ProgressLevel = 0;
};
struct AreaCompletionRewardSource {
    int32_t AreaId = 0;
};
struct MatchFinishedRewardSource {
    bool IsAdDoubleReward = false;  // settles a rewarded advert
};
using RewardSource = std::variant<std::monostate, InventoryRewardSource, ProgressRewardSource,
                                  AreaCompletionRewardSource, MatchFinishedRewardSource>;
std::string_view GetName(const RewardSource& source);  // for the log

}  // namespace game
