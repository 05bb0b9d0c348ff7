#pragma once
#include <memory>

#include "game/core/attributes/attribute.h"
#include "game/core/formulas/formula_value.h"
#include "game/items/rewards/reward.h"

namespace game {

// The reward of an entry: an offer, a quest, a level, a unit that drops something.
class RewardAttribute : public Attribute {
    REFLECTED(RewardAttribute, Attribute)
    static void Describe(Fields<RewardAttribute>& fields);

public:
    const std::shared_ptr<IReward>& Value() const { return _value; }
    // Raises OnChanged only for another reward.
    void SetValue(std::shared_ptr<IReward> reward);

    // Shares the other's reward and always raises OnChanged.
    void SetInstance(const Attribute& other) override;
    // The copy is a plain RewardAttribute, also when this is a bonus.
    std::shared_ptr<Attribute> CopyInstance() const override;
    // It equals only itself.
    bool Equals(const Attribute& other) const override { return this == &other; }
    bool IsOverridable() const override { return true; }

private:
    std::shared_ptr<IReward> _value;
};

// What an offer gives besides when it is bought with money. Bonuses compare by class.
class BonusRewardAttribute : public RewardAttribute {
    REFLECTED(BonusRewardAttribute, RewardAttribute)
public:
    bool Equals(const Attribute& other) const override { return Attribute::Equals(other); }
};

// A reward with an amount between two bounds. Each of the three numbers is read from its formula when it has one, and
// the setters change only the raw numbers.
class FormulaRewardAttribute : public Attribute {
    REFLECTED(FormulaRewardAttribute, Attribute)
    static void Describe(Fields<FormulaRewardAttribute>& fields);

public:
    // Each is raised after OnChanged, with the new raw number.
    Event<int32_t> OnValueChanged, OnMinValueChanged, OnMaxValueChanged;

    const std::shared_ptr<IReward>& Reward() const { return _reward; }
    int32_t SelfConstantValue() const { return _selfConstantValue; }

    int32_t Value() const { return GetValueWithContext({}); }
    int32_t MinValue() const { return GetMinValueWithContext({}); }
    int32_t MaxValue() const { return GetMaxValueWithContext({}); }
    int32_t GetValueWithContext(const FormulaContext& context) const;
    int32_t GetMinValueWithContext(const FormulaContext& context) const;
    int32_t GetMaxValueWithContext(const FormulaContext& context) const;

    // Limits the number to the raw bounds.
    void SetValue(int32_t value);
    void IncreaseValue(int32_t amount);
    void DecreaseValue(int32_t amount);
    // A new bound leaves the value as it is.
    void SetMinValue(int32_t min);
    void SetMaxValue(int32_t max);
    void IncreaseMaxValue(int32_t amount);
    void DecreaseMaxValue(int32_t amount);
    // Replaces the reward; the amount has no effect.
    void SetValue(std::shared_ptr<IReward> reward, int32_t amount);
    void TriggerAttributeChanges() { OnChanged.Raise(*this); }

    // Takes the other's reward and what its three numbers are now, not its formulas.
    void SetInstance(const Attribute& other) override;

private:
    std::shared_ptr<IReward> _reward;
    int32_t _value = 0, _minValue = 0, _maxValue = 0;
    FormulaValue _valueFormula, _minValueFormula, _maxValueFormula;
    bool _isUsingSelfConstant = false;
    int32_t _selfConstantValue = 0;
};

}  // namespace game
