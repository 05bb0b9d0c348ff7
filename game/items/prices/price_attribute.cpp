/*
 * Holds an entry's price by shared pointer and tells listeners when it is replaced.
 */
#include "game/items/prices/price_attribute.h"

#include "engine/base/register.h"

namespace game {
REGISTER(PriceAttribute)

void PriceAttribute::Describe(Fields<PriceAttribute>& fields) { fields("_value", &PriceAttribute::_value); }

void PriceAttribute::SetValue(std::shared_ptr<IPrice> price) {
    // Pointers are compared, not contents: another price object of the same amount counts as a
    // change.
    if (price == _value) return;
    // The value is stored before both events, so listeners that read Value() get the new price.
    _value = std::move(price);
    OnChanged.Raise(*this);
    OnValueChanged.Raise(_value);
}

void PriceAttribute::SetInstance(const Attribute& other) {
    if (const auto* same = Cast<PriceAttribute>(&other)) SetValue(same->_value);
}

}  // namespace game
