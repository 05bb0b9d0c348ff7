#pragma once
// Attributes that hold a number between an optional minimum and maximum: health, amounts, levels, percentages.
//
//     health.DecreaseValue(damage);
//     _died = health.OnValueChanged.Subscribe([this](float value) { if (value <= 0) Die(); });
//
// Content writes the number alone, or its limits as well, each a plain number or a formula:
//
//     "HealthAttribute": { "_valueFormula": 100, "_maxValueFormula": 100, "_useMinMax": true }
#include <algorithm>
#include <optional>
#include <string>

#include "engine/base/numbers.h"
#include "game/core/attributes/attribute.h"
#include "game/core/formulas/formula_value.h"

namespace game {

template <class TAttribute, class TNumber>
class NumericAttribute : public Attribute {
public:
    // After OnChanged, which tells of every change of the value or a limit.
    Event<TNumber> OnValueChanged;    // the new value
    Event<TNumber> OnValueIncreased;  // the size of the change
    Event<TNumber> OnValueDecreased;
    Event<TNumber> OnMinValueChanged;
    Event<TNumber> OnMaxValueChanged;

    NumericAttribute() = default;
    explicit NumericAttribute(TNumber value) : _value(static_cast<float>(value)) {}
    explicit NumericAttribute(FormulaValue value) : _value(std::move(value)) {}
    // The limits are stored as given, and the value isn't clamped to them.
    NumericAttribute(TNumber value, TNumber min, TNumber max)
        : _value(static_cast<float>(value)), _min(static_cast<float>(min)), _max(static_cast<float>(max)) {}

    TNumber Value() const { return Read(_value.Value()); }
    TNumber MinValue() const { return Read(_min.Value()); }
    TNumber MaxValue() const { return Read(_max.Value()); }
    TNumber GetValueWithContext(const FormulaContext& context) const {
        return Read(_value.GetValueWithContext(context));
    }
    TNumber GetMinValueWithContext(const FormulaContext& context) const {
        return Read(_min.GetValueWithContext(context));
    }
    TNumber GetMaxValueWithContext(const FormulaContext& context) const {
        return Read(_max.GetValueWithContext(context));
    }

    // Setting the current value again does nothing and raises no event. When the attribute has a formula, Value still
    // returns the formula's result.
    void SetValue(TNumber value) {
        value = ApplyValueConstraints(value);
        const TNumber previous = Value();
        if (value == previous) return;
        _value.SetValue(static_cast<float>(value));
        const TNumber current = Value();
        OnChanged.Raise(*this);
        OnValueChanged.Raise(current);
        if (current > previous) OnValueIncreased.Raise(Difference(current, previous));
        if (current < previous) OnValueDecreased.Raise(Difference(previous, current));
    }
    void IncreaseValue(TNumber amount) { SetValue(Sum(Value(), amount)); }
    void DecreaseValue(TNumber amount) { SetValue(Difference(Value(), amount)); }

    // Brings the value within the new limits.
    void SetMinValue(TNumber min) { SetLimit(_min, min, OnMinValueChanged); }
    void SetMaxValue(TNumber max) { SetLimit(_max, max, OnMaxValueChanged); }
    void IncreaseMinValue(TNumber amount) { SetMinValue(Sum(MinValue(), amount)); }
    void DecreaseMinValue(TNumber amount) { SetMinValue(Difference(MinValue(), amount)); }
    void IncreaseMaxValue(TNumber amount) { SetMaxValue(Sum(MaxValue(), amount)); }
    void DecreaseMaxValue(TNumber amount) { SetMaxValue(Difference(MaxValue(), amount)); }

    // Copies the current value and limits of the other attribute, but not its formulas.
    void SetInstance(const Attribute& other) override {
        const auto* same = Cast<TAttribute>(&other);
        if (!same) return;
        SetMinValue(same->MinValue());
        SetMaxValue(same->MaxValue());
        SetValue(same->Value());
    }
    bool IsOverridable() const override { return _isOverridable; }

    const FormulaValue& ValueFormula() const { return _value; }
    std::string ToString() const;  // "HealthAttribute: Value=80, MinValue=0, MaxValue=100"

protected:
    static void Describe(Fields<TAttribute>& fields);
    // Older saves hold plain numbers. Each one counts unless a formula stands beside it.
    void MigrateLegacyValues();

private:
    static TNumber Read(double number) {
        if constexpr (std::integral<TNumber>)
            return ToInteger<TNumber>(number);
        else
            return static_cast<TNumber>(number);
    }
    static TNumber Sum(double a, double b) { return Read(a + b); }
    static TNumber Difference(double a, double b) { return Read(a - b); }
    TNumber ApplyValueConstraints(TNumber value) const {
        if (!_useMinMax) return value;
        if (const TNumber min = MinValue(); value < min) return min;
        return std::min(value, MaxValue());
    }
    void SetLimit(FormulaValue& limit, TNumber value, const Event<TNumber>& changed) {
        if (value == Read(limit.Value())) return;
        limit.SetValue(static_cast<float>(value));
        OnChanged.Raise(*this);
        changed.Raise(Read(limit.Value()));
        SetValue(Value());
    }

    bool _useMinMax = false;
    bool _isOverridable = true;
    FormulaValue _value, _min, _max;
    std::optional<TNumber> _legacyValue, _legacyMinValue, _legacyMaxValue;  // only while a save is being read
};

class FloatAttribute : public NumericAttribute<FloatAttribute, float> {
    REFLECTED(FloatAttribute, Attribute)
    void AfterRead() { MigrateLegacyValues(); }

public:
    using NumericAttribute::NumericAttribute;

    // The entry points for code that modifies a characteristic.
    void SetModifiedValue(float value) { SetValue(value); }
    void SetModifiedMinValue(float min) { SetMinValue(min); }
    void SetModifiedMaxValue(float max) { SetMaxValue(max); }
};

// Holds its number as a float: exact up to 16,777,216. A formula's fraction is dropped.
class IntAttribute : public NumericAttribute<IntAttribute, int32_t> {
    REFLECTED(IntAttribute, Attribute)
    void AfterRead() { MigrateLegacyValues(); }

public:
    using NumericAttribute::NumericAttribute;
};

}  // namespace game
