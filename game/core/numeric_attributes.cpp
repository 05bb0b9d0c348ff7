/*
 * Describes how numeric attributes are read and written as content and in saves. Value and limits
 * are formulas; the older names of plain numbers lead to the same members through a converter.
 */
#include "game/core/numeric_attributes.h"

#include "engine/base/register.h"
#include "engine/base/serializer.h"

namespace game {

namespace {

// Saves once held plain numbers; a formula that stands beside one counts.
struct OlderNumberConverter : JsonConverter {
    // Empty because the converter serves only fields that are marked ReadOnly.
    void Write(ObjectWriter&, const void*, const ValueType&) const override {}
    void Read(ObjectReader& reader, void* value, const ValueType&) const override {
        auto& formula = *static_cast<FormulaValue*>(value);
        float number = 0;
        reader.Read(&number, *ValueTypeOf<float>());
        // The number is read in either case, so that the reader moves past it, but it is dropped
        // when the formula is already valid.
        if (!formula.IsValid()) formula.SetRawValue(number);
    }
};
// Initialized before any dynamic initialization runs, so its address can be used at any time.
constinit const OlderNumberConverter olderNumber;

}  // namespace

template <class TAttribute, class TNumber>
void NumericAttribute<TAttribute, TNumber>::Describe(Fields<TAttribute>& fields) {
    fields("_valueFormula", &NumericAttribute::_value);
    fields("_minValueFormula", &NumericAttribute::_min)("_maxValueFormula", &NumericAttribute::_max);
    fields("_useMinMax", &NumericAttribute::_useMinMax, Use::Authored);
    fields("IsOverridable", &NumericAttribute::_isOverridable, Use::Authored);
    fields("IsOverridable", &NumericAttribute::_isOverridable, Use::WriteOnly);
    fields("ValueFormula", &NumericAttribute::_value, Use::Saved);
    fields("_value", &NumericAttribute::_value, Use::ReadOnly, &olderNumber);
    fields("_minValue", &NumericAttribute::_min, Use::ReadOnly, &olderNumber);
    fields("_maxValue", &NumericAttribute::_max, Use::ReadOnly, &olderNumber);
}

REGISTER(FloatAttribute)
REGISTER(IntAttribute)

}  // namespace game
