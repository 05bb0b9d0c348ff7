/*
 * Pins down how numeric attributes clamp values, which events they raise and in what order, how
 * results become integers, and how a formula takes precedence over a set value. Limited records
 * the events of an attribute in one string, so a single comparison covers their order and their
 * numbers.
 */
#include "game/core/attributes/numeric_attributes.h"

#include <gtest/gtest.h>

#include <limits>

#include "engine/base/register.h"

namespace game {

// An attribute with its limits on, and what it told.
template <class TAttribute, class TNumber>
struct Limited : TAttribute {
    // The constructor of TAttribute takes the limits but no switch for them, so "_useMinMax" is
    // found by name and written through its field. Subscribing comes last, so told begins empty.
    Limited(TNumber value, TNumber min, TNumber max) : TAttribute(value, min, max) {
        bool useMinMax = true;
        for (const Field& field : TAttribute::type.GetFields())
            if (field.name == "_useMinMax") field.type->copy(&useMinMax, field.In(this));
        Listen(this->OnValueChanged, "value");
        Listen(this->OnValueIncreased, "up");
        Listen(this->OnValueDecreased, "down");
        Listen(this->OnMinValueChanged, "min");
        Listen(this->OnMaxValueChanged, "max");
        subscriptions.Add(this->OnChanged.Subscribe([this](const Attribute&) { told += "changed "; }));
    }
    // The callback holds this, so a Limited must stay at the address where it was built.
    void Listen(Event<TNumber>& event, const char* name) {
        subscriptions.Add(
            event.Subscribe([this, name](TNumber value) { told += name + (" " + ToText(double(value)) + " "); }));
    }
    std::string told;
    // Declared after told, so the subscriptions end before the string they write to is destroyed.
    Subscriptions subscriptions;
};
using LimitedFloat = Limited<FloatAttribute, float>;

TEST(NumericAttribute, StaysWithinItsLimitsAndTellsWhatChanged) {
    LimitedFloat number(5, 0, 10);
    number.SetValue(5);
    EXPECT_EQ(number.told, "");
    // 15 is cut to 10, a rise of 5. Taking away 20 would give -10 and is cut to 0, so "down" tells
    // the 10 really lost and not the 20 asked for.
    number.SetValue(15);
    number.DecreaseValue(20);
    EXPECT_EQ(number.told, "changed value 10 up 5 changed value 0 down 10 ");

    LimitedFloat raised(3, 0, 10);
    // The new minimum lifts the value from 3 to 5, hence "up 2" after the limit itself was told.
    // Setting the same minimum again tells nothing.
    raised.SetMinValue(5);
    raised.SetMinValue(5);
    EXPECT_EQ(raised.told, "changed min 5 changed value 5 up 2 ");

    // With the minimum 10 above the maximum 5, the value 7 is below the minimum and becomes 10,
    // while 12 passes that check and is cut to 5.
    LimitedFloat crossed(0, 10, 5);  // below the minimum counts first
    crossed.SetValue(7);
    EXPECT_EQ(crossed.Value(), 10);
    crossed.SetValue(12);
    EXPECT_EQ(crossed.Value(), 5);
}

TEST(NumericAttribute, IntegersDropFractionsAndStopAtTheirEnds) {
    constexpr int32_t Lowest = std::numeric_limits<int32_t>::min(), Highest = std::numeric_limits<int32_t>::max();
    // Fractions are cut toward zero, results beyond the range stop at its nearer end, and 0 / 0,
    // which is not a number, becomes 0.
    const std::pair<const char*, int32_t> cases[] = {
        {"7.9", 7}, {"-7.9", -7}, {"3000000000", Highest}, {"-3000000000", Lowest}, {"0 / 0", 0}, {"1 / 0", Highest}};
    for (const auto& [text, expected] : cases) {
        AttributeFormulaObject formula{Formula(text)};
        FormulaValue value;
        value.SetFormula(formula, {});
        EXPECT_EQ(IntAttribute(value).Value(), expected) << text;
    }
    // 16,777,217 is the first whole number that a float cannot hold, so the attribute gives back
    // its neighbour.
    IntAttribute amount(16'777'217);
    EXPECT_EQ(amount.Value(), 16'777'216);
    amount.SetValue(Highest);
    amount.IncreaseValue(Highest);
    EXPECT_EQ(amount.Value(), Highest);
}

TEST(NumericAttribute, AFormulaDecidesTheValueAndCopiesTakeItsResult) {
    AttributeFormulaObject formula{Formula("twelve")};
    FormulaValue value;
    value.SetFormula(formula, {{"twelve", 12}});
    FloatAttribute number(value);
    std::string told;
    const Subscription changed = number.OnValueChanged.Subscribe([&](float v) { told += "value " + ToText(v); });
    const Subscription up = number.OnValueIncreased.Subscribe([&](float) { told += " up"; });
    // The formula still gives 12, so the value event repeats 12 and no rise is told.
    number.SetValue(20);
    EXPECT_EQ(number.Value(), 12);
    EXPECT_EQ(told, "value 12");

    // The copy holds the plain result 12 and no formula, which is why it accepts 20. An
    // IntAttribute is another class, so SetInstance then changes nothing.
    const auto copy = Cast<FloatAttribute>(number.CopyInstance());
    copy->SetValue(20);
    EXPECT_EQ(copy->Value(), 20);
    copy->SetInstance(IntAttribute(3));
    EXPECT_EQ(copy->Value(), 20);
}

TEST(NumericAttribute, LimitsMoveByAnAmount) {
    IntAttribute shots(3, 0, 5);
    // The maximum goes 5, 9, 8 and the minimum 0, 3, 2; the value 3 lies within them at each step.
    shots.IncreaseMaxValue(4);
    shots.DecreaseMaxValue(1);
    shots.IncreaseMinValue(3);
    shots.DecreaseMinValue(1);
    EXPECT_EQ(shots.ToString(), "IntAttribute: Value=3, MinValue=2, MaxValue=8");
}

}  // namespace game
