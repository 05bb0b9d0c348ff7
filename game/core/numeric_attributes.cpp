#include "game/core/numeric_attributes.h"

#include "engine/base/register.h"

namespace game {

template <class TAttribute, class TNumber>
void NumericAttribute<TAttribute, TNumber>::Describe(Fields<TAttribute>& fields) {
    fields("_useMinMax", &NumericAttribute::_useMinMax, Use::Authored);
}

REGISTER(FloatAttribute)
REGISTER(IntAttribute)

}  // namespace game
