/*
 * Keeps the rewards that entries carry and tells listeners about changes. A RewardAttribute holds
 * just a shared reward; a FormulaRewardAttribute adds an amount and two bounds, each with a raw
 * number and a formula. Getters prefer a valid formula, so a setter changes what they return only
 * where there is none.
 */
#include "game/items/rewards/reward_attributes.h"

#include <algorithm>

#include "engine/base/numbers.h"
#include "engine/base/register.h"
#include "game/items/rewards/rewards.h"

namespace game {
REGISTER(RewardAttribute)
REGISTER(BonusRewardAttribute)
REGISTER(FormulaRewardAttribute)

void RewardAttribute::Describe(Fields<RewardAttribute>& fields) { fields("_value", &RewardAttribute::_value); }

void RewardAttribute::SetValue(std::shared_ptr<IReward> reward) {
    if (reward == _value) return;
    _value = std::move(reward);
    OnChanged.Raise(*this);
}

void RewardAttribute::SetInstance(const Attribute& other) {
    const auto* same = Cast<RewardAttribute>(&other);
    if (!same) return;
    _value = same->_value;
    OnChanged.Raise(*this);
}

std::shared_ptr<Attribute> RewardAttribute::CopyInstance() const {
    // Both attributes point at the same reward object afterwards, so a change inside it shows in
    // each.
    auto copy = Make<RewardAttribute>();
    copy->_value = _value;
    return copy;
}

// ---- a reward with an amount

static int32_t Read(const FormulaValue& formula, int32_t raw, const FormulaContext& context) {
    // A valid formula wins even when its result is infinite or NaN: that gives 0, not the raw
    // number.
    return formula.IsValid() ? ToRewardAmount(formula.GetValueWithContext(context)) : raw;
}

void FormulaRewardAttribute::Describe(Fields<FormulaRewardAttribute>& fields) {
    fields("_reward", &Self::_reward);
    fields("_value", &Self::_value)("_valueFormula", &Self::_valueFormula);
    fields("_minValue", &Self::_minValue)("_minValueFormula", &Self::_minValueFormula);
    fields("_maxValue", &Self::_maxValue)("_maxValueFormula", &Self::_maxValueFormula);
    fields("_isUsingSelfConstant", &Self::_isUsingSelfConstant)("_selfConstantValue", &Self::_selfConstantValue);
}

int32_t FormulaRewardAttribute::GetValueWithContext(const FormulaContext& context) const {
    return Read(_valueFormula, _value, context);
}

int32_t FormulaRewardAttribute::GetMinValueWithContext(const FormulaContext& context) const {
    return Read(_minValueFormula, _minValue, context);
}

int32_t FormulaRewardAttribute::GetMaxValueWithContext(const FormulaContext& context) const {
    return Read(_maxValueFormula, _maxValue, context);
}

void FormulaRewardAttribute::SetValue(int32_t value) {
    // Compared before it is limited: at a value and maximum of 10, SetValue(15) gets past this
    // line, is cut to 10 and still raises both events.
    if (value == _value) return;
    // Works for crossed bounds too, which std::clamp doesn't allow: with a minimum of 5 and a
    // maximum of 3, 4 becomes 5 and 6 becomes 3.
    _value = value < _minValue ? _minValue : std::min(value, _maxValue);
    OnChanged.Raise(*this);
    OnValueChanged.Raise(_value);
}

void FormulaRewardAttribute::SetMinValue(int32_t min) {
    _minValue = min;
    OnChanged.Raise(*this);
    OnMinValueChanged.Raise(_minValue);
}

void FormulaRewardAttribute::SetMaxValue(int32_t max) {
    _maxValue = max;
    OnChanged.Raise(*this);
    OnMaxValueChanged.Raise(_maxValue);
}

// Adding in double keeps the sum exact where int32_t would overflow.
void FormulaRewardAttribute::IncreaseValue(int32_t amount) { SetValue(ToInteger(double(_value) + amount)); }
void FormulaRewardAttribute::DecreaseValue(int32_t amount) { SetValue(ToInteger(double(_value) - amount)); }
void FormulaRewardAttribute::IncreaseMaxValue(int32_t amount) { SetMaxValue(ToInteger(double(_maxValue) + amount)); }
void FormulaRewardAttribute::DecreaseMaxValue(int32_t amount) { SetMaxValue(ToInteger(double(_maxValue) - amount)); }

void FormulaRewardAttribute::SetValue(std::shared_ptr<IReward> reward, int32_t) {
    if (reward == _reward) return;
    _reward = std::move(reward);
    OnChanged.Raise(*this);
}

void FormulaRewardAttribute::SetInstance(const Attribute& other) {
    const auto* same = Cast<FormulaRewardAttribute>(&other);
    if (!same) return;
    _reward = same->_reward;
    // The getters evaluate the other's formulas with an empty context. The results are stored
    // without being limited to the bounds, and all fields are set before the first event, so no
    // listener sees a mix of old and new.
    _value = same->Value();
    _minValue = same->MinValue();
    _maxValue = same->MaxValue();
    OnChanged.Raise(*this);
    OnValueChanged.Raise(_value);
    OnMinValueChanged.Raise(_minValue);
    OnMaxValueChanged.Raise(_maxValue);
}

}  // namespace game
