/*
 * Registers the slot attributes and drops a write that would store the same nonzero item again.
 */
#include "engine/base/register.h"

#define REGISTER_FAMILY REGISTER
#include "game/items/equipment/equipment_attributes.h"

namespace game {
REGISTER(EquipmentAttribute)

void EquipmentAttribute::UpdateValue(int32_t itemId) {
    if (itemId == 0 || itemId != _value.Id()) AbstractValueAttribute::SetValue(itemId);
}

}  // namespace game
