#pragma once
#include <memory>

#include "game/core/numeric_attributes.h"
#include "game/progression/reward.h"

namespace game {

// The reward of an entry: an offer, a quest, a level, a unit that drops something.
class RewardAttribute : public Attribute {
    REFLECTED(RewardAttribute, Attribute)
    static void Describe(Fields<RewardAttribute>& fields);

public:
    const std::shared_ptr<IReward>& Value() const { return _value; }
    // Tells only when it is another one.
    void SetValue(std::shared_ptr<IReward> reward);

    // Shares the other's reward. Always tells.
    void SetInstance(const Attribute& other) override;
    // Also of a bonus: a plain reward.
    std::shared_ptr<Attribute> CopyInstance() const override;
    bool IsOverridable() const override { return true; }

private:
    std::shared_ptr<IReward> _value;
};

// What an offer gives besides when it is bought with money.
class BonusRewardAttribute : public RewardAttribute {
    REFLECTED(BonusRewardAttribute, RewardAttribute)
};

// A reward with an amount of its own between two bounds.
class FormulaRewardAttribute : public IntAttribute {
    REFLECTED(FormulaRewardAttribute, IntAttribute)
    static void Describe(Fields<FormulaRewardAttribute>& fields);

public:
    const std::shared_ptr<IReward>& Reward() const { return _reward; }
    void SetInstance(const Attribute& other) override;

private:
    std::shared_ptr<IReward> _reward;
};

}  // namespace game
