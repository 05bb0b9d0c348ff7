#pragma once
// What the game gives: authored in configs or made by code, granted by the rewards manager (rewards_manager.h).
#include <memory>
#include <string>
#include <variant>

#include "engine/base/type.h"
#include "game/names.h"

namespace game {

class IReward : public Object {
    REFLECTED(IReward, Object)
public:
    // For the log: the name of its class, unless it says otherwise.
    virtual std::string ToText() const;
};

// How a screen shows a reward.
class IRewardStatus : public Object {
    REFLECTED(IRewardStatus, Object)
};

// ---- what a reward is for, or where it goes

struct InventoryRewardSource {
    int32_t InventoryId = 0;  // 0: the default one
    bool operator==(const InventoryRewardSource&) const = default;
};
struct ProgressRewardSource {
    int32_t ProgressLevel = 0;
    bool operator==(const ProgressRewardSource&) const = default;
};
struct AreaCompletionRewardSource {
    int32_t AreaId = 0;
    bool operator==(const AreaCompletionRewardSource&) const = default;
    std::string ToText() const;
};
struct MatchFinishedRewardSource {
    bool IsAdDoubleReward = false;  // settles a rewarded advert
    bool operator==(const MatchFinishedRewardSource&) const = default;
};
using RewardSource = std::variant<std::monostate, InventoryRewardSource, ProgressRewardSource,
                                  AreaCompletionRewardSource, MatchFinishedRewardSource>;
std::string_view GetName(const RewardSource& source);  // for the log

}  // namespace game
