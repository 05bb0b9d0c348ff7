#pragma once
#include <string>
#include <vector>

#include "engine/content/asset.h"
#include "game/core/attributes/attributable.h"
#include "game/core/ids/uid.h"

namespace game {

class InventoriesConfig;

class EquipmentsConfig : public Asset {
    REFLECTED(EquipmentsConfig, Asset)
    static void Describe(Fields<EquipmentsConfig>& fields);

public:
    const std::string& EquipmentsDatabaseKey() const { return _equipmentsDatabaseKey; }
    int32_t EquipmentsInventoryId() const { return _equipmentsInventoryId; }

    // Slots with what is in them at first: EquipmentAttributes.
    const AttributeGroup& DefaultEquipmentAttributes() const { return _defaultEquipmentAttributes; }
    const AttributeGroup& DefaultEnemyEquipmentAttributes() const { return _defaultEnemyEquipmentAttributes; }

    // The class of the slot that items of this type go into, or none. `itemType` is the class of an
    // EquipmentTypeAttribute.
    const Type* GetSlot(const Type& itemType) const;

    // The classes of the slots whose items add to a player's power.
    const std::vector<const Type*>& PlayerPowerCalculatorAttributes() const { return _playerPowerCalculatorAttributes; }

private:
    std::string _equipmentsDatabaseKey = "Equipments";
    UIDRef<InventoriesConfig> _equipmentsInventoryId;
    AttributeGroup _defaultEquipmentAttributes;
    AttributeGroup _defaultEnemyEquipmentAttributes;
    Map<const Type*, const Type*> _equipmentAttributes;  // by the class of the item's type
    std::vector<const Type*> _playerPowerCalculatorAttributes;
};

}  // namespace game
