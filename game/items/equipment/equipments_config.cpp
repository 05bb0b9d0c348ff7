/*
 * Ties the equipment settings to their names in content and finds the slot class for an item type.
 */
#include "game/items/equipment/equipments_config.h"

#include "engine/base/register.h"
#include "game/items/item_attributes.h"

namespace game {
REGISTER(EquipmentsConfig)

void EquipmentsConfig::Describe(Fields<EquipmentsConfig>& fields) {
    using Config = EquipmentsConfig;
    FIELDS(_equipmentsDatabaseKey, _equipmentsInventoryId);
    for (const auto& [name, slots] : {std::pair("_defaultEquipmentAttributes", &Config::_defaultEquipmentAttributes),
                                      {"_defaultEnemyEquipmentAttributes", &Config::_defaultEnemyEquipmentAttributes}})
        fields(name, slots, Use::Authored, &AuthoredAttributeGroup);
    FIELDS(_equipmentAttributes, _playerPowerCalculatorAttributes);
}

// The map is keyed by the address of the class, so a type derived from a listed one gives none
// without an entry of its own.
const Type* EquipmentsConfig::GetSlot(const Type& itemType) const {
    const Type* const* slot = _equipmentAttributes.Find(&itemType);
    return slot ? *slot : nullptr;
}

}  // namespace game
