/*
 * Describes the equipment settings under their content names and tells which slot class an item
 * type belongs to.
 */
#include "game/items/equipments_config.h"

#include "engine/base/register.h"
#include "game/items/item_attributes.h"

namespace game {
REGISTER(EquipmentsConfig)

void EquipmentsConfig::Describe(Fields<EquipmentsConfig>& fields) {
    using Config = EquipmentsConfig;
    fields("_equipmentsDatabaseKey", &Config::_equipmentsDatabaseKey);
    fields("_equipmentsInventoryId", &Config::_equipmentsInventoryId);
    // Both default groups need the same usage and reader, so one loop describes them.
    for (const auto& [name, slots] : {std::pair("_defaultEquipmentAttributes", &Config::_defaultEquipmentAttributes),
                                      {"_defaultEnemyEquipmentAttributes", &Config::_defaultEnemyEquipmentAttributes}})
        fields(name, slots, Use::Authored, &AuthoredAttributeGroup);
    fields("_equipmentAttributes", &Config::_equipmentAttributes);
    fields("_playerPowerCalculatorAttributes", &Config::_playerPowerCalculatorAttributes);
}

const Type* EquipmentsConfig::GetSlot(const Type& itemType) const {
    // The search compares addresses of classes, not inheritance: a type without its own entry has
    // no slot, even if its base is listed.
    const Type* const* slot = _equipmentAttributes.Find(&itemType);
    return slot ? *slot : nullptr;
}

}  // namespace game
