/*
 * Registers the slot attributes and ignores an item that a filled slot already holds.
 */
#include "engine/base/register.h"

#define REGISTER_FAMILY REGISTER
#include "game/items/equipment_attributes.h"

namespace game {
REGISTER(EquipmentAttribute)

void EquipmentAttribute::SetValue(UIDRef<ItemsConfig> item) {
    if (_value.Id() == 0 || item != _value) AbstractValueAttribute::SetValue(std::move(item));
}

}  // namespace game
