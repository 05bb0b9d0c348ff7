/*
 * Holds the attributes that tie a reward to an entry and lets one instance take over the reward of
 * another. Rewards are shared by pointer, never cloned, so a change inside a reward object shows
 * in every attribute that holds it.
 */
#include "game/progression/reward_attributes.h"

#include "engine/base/register.h"

namespace game {
REGISTER(RewardAttribute)
REGISTER(BonusRewardAttribute)
REGISTER(FormulaRewardAttribute)

void RewardAttribute::Describe(Fields<RewardAttribute>& fields) { fields("_value", &RewardAttribute::_value); }

void RewardAttribute::SetValue(std::shared_ptr<IReward> reward) {
    // Compares pointers, so an equal reward in another object still counts as a change.
    if (reward == _value) return;
    _value = std::move(reward);
    OnChanged.Raise(*this);
}

void RewardAttribute::SetInstance(const Attribute& other) {
    const auto* same = Cast<RewardAttribute>(&other);
    // An attribute of another kind changes nothing and tells nobody.
    if (!same) return;
    _value = same->_value;
    OnChanged.Raise(*this);
}

std::shared_ptr<Attribute> RewardAttribute::CopyInstance() const {
    auto copy = Make<RewardAttribute>();
    copy->_value = _value;
    return copy;
}

void FormulaRewardAttribute::Describe(Fields<FormulaRewardAttribute>& fields) {
    fields("_reward", &FormulaRewardAttribute::_reward);
}

void FormulaRewardAttribute::SetInstance(const Attribute& other) {
    // The reward is set before the base takes its part, so whatever the base call sets off finds
    // the new one.
    if (const auto* same = Cast<FormulaRewardAttribute>(&other)) _reward = same->_reward;
    IntAttribute::SetInstance(other);
}

}  // namespace game
