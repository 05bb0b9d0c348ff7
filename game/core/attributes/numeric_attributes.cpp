/*
 * Lists the members that numeric attributes are read and written by, turns plain numbers from
 * older saves into formula values and builds the shared template for float and int32_t.
 */
#include "game/core/attributes/numeric_attributes.h"

#include "engine/base/format.h"
#include "engine/base/register.h"

namespace game {

template <class TAttribute, class TNumber>
void NumericAttribute<TAttribute, TNumber>::Describe(Fields<TAttribute>& fields) {
    // This must stay the first field: a bare number in content, such as "DamageAttribute": 25, is
    // read into the first one.
    fields("_valueFormula", &NumericAttribute::_value);
    fields("_minValueFormula", &NumericAttribute::_min)("_maxValueFormula", &NumericAttribute::_max);
    fields("_useMinMax", &NumericAttribute::_useMinMax, Use::Authored);
    fields("IsOverridable", &NumericAttribute::_isOverridable, Use::Authored);
    fields("IsOverridable", &NumericAttribute::_isOverridable, Use::WriteOnly);
    fields("ValueFormula", &NumericAttribute::_value, Use::Saved);
    fields("_value", &NumericAttribute::_legacyValue, Use::ReadOnly);
    fields("_minValue", &NumericAttribute::_legacyMinValue, Use::ReadOnly);
    fields("_maxValue", &NumericAttribute::_legacyMaxValue, Use::ReadOnly);
}

template <class TAttribute, class TNumber>
void NumericAttribute<TAttribute, TNumber>::MigrateLegacyValues() {
    // A plain 80 becomes the number when the formula isn't valid; beside a valid one it is
    // dropped. Both ways the optional ends empty.
    const auto migrate = [](std::optional<TNumber>& legacy, FormulaValue& number) {
        if (legacy && !number.IsValid()) number.SetRawValue(static_cast<float>(*legacy));
        legacy.reset();
    };
    migrate(_legacyValue, _value);
    migrate(_legacyMinValue, _min);
    migrate(_legacyMaxValue, _max);
}

template <class TAttribute, class TNumber>
std::string NumericAttribute<TAttribute, TNumber>::ToString() const {
    return Format("{0}: Value={1}, MinValue={2}, MaxValue={3}", GetType().name, Value(), MinValue(), MaxValue());
}

// The template's members are defined in this source file, so another number type needs its own
// line here.
template class NumericAttribute<FloatAttribute, float>;
template class NumericAttribute<IntAttribute, int32_t>;

REGISTER(FloatAttribute)
REGISTER(IntAttribute)

}  // namespace game
