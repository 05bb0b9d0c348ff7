#pragma once
// Slots of what a character wears, in its EquipmentsTag group: the class is the slot, the value the item in it.
#include "game/core/attributes/attribute.h"
#include "game/core/ids/uid.h"

namespace game {

class ItemsConfig;

class EquipmentAttribute : public AbstractValueAttribute<EquipmentAttribute, UIDRef<ItemsConfig>> {
    REFLECTED(EquipmentAttribute, Attribute)
public:
    EquipmentAttribute() = default;
    explicit EquipmentAttribute(int32_t itemId) { _value = itemId; }

    // Stores the id without a name. Ignores the item that is there already, but emptying an empty slot raises the events.
    void UpdateValue(int32_t itemId);
    void SetValue(UIDRef<ItemsConfig> item) override { UpdateValue(item.Id()); }
    void UpdateInstance(const Attribute& other) { SetInstance(other); }
};

ATTRIBUTE(WeaponAttribute, EquipmentAttribute)
ATTRIBUTE(MainWeaponAttribute, WeaponAttribute)  // a rifle
ATTRIBUTE(ShotgunWeaponAttribute, WeaponAttribute)
ATTRIBUTE(RocketWeaponAttribute, WeaponAttribute)
ATTRIBUTE(FakeWeaponAttribute, WeaponAttribute)  // the one that a shown character has in its hands

ATTRIBUTE(GarmentAttribute, EquipmentAttribute)
ATTRIBUTE(ChestAttribute, GarmentAttribute)
ATTRIBUTE(PantsAttribute, GarmentAttribute)
ATTRIBUTE(BootsAttribute, GarmentAttribute)
ATTRIBUTE(ScopeAttribute, GarmentAttribute)  // of a weapon

ATTRIBUTE(CastomizationAttribute, EquipmentAttribute)
ATTRIBUTE(FaceAttribute, CastomizationAttribute)
ATTRIBUTE(HairAttribute, CastomizationAttribute)
ATTRIBUTE(Emoji1Attribute, CastomizationAttribute)
ATTRIBUTE(Emoji2Attribute, CastomizationAttribute)
ATTRIBUTE(Emoji3Attribute, CastomizationAttribute)
ATTRIBUTE(Emoji4Attribute, CastomizationAttribute)

}  // namespace game
