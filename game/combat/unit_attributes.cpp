/*
 * Registers the unit attributes and tells listeners when a unit's definition is set.
 */
#include "engine/base/register.h"

#define REGISTER_FAMILY REGISTER
#include "game/combat/unit_attributes.h"

namespace game {
REGISTER(UnitAttribute)

void UnitAttribute::SetValue(UIDRef<UnitsConfig> unit) {
    // Setting 0 over 0 is silent, but setting 7 over 7 raises both events again.
    if (_value.Id() == 0 && unit.Id() == 0) return;
    _value = unit.Id();
    OnValueChangedHandler(unit.Id());
}

void UnitAttribute::OnValueChangedHandler(int32_t id) {
    OnChanged.Raise(*this);
    OnValueChanged.Raise(id);
}

}  // namespace game
