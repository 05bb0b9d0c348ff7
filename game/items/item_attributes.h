#pragma once
// What item definitions carry in their StaticsTag group beside their ids, icons and prices.
#include "game/core/attributes/numeric_attributes.h"
#include "game/core/attributes/value_attributes.h"
#include "game/core/ids/uid.h"

namespace game {

class ItemsConfig;

ATTRIBUTE(ShortNameAttribute, StringAttribute)
ATTRIBUTE(InfoAttribute, StringAttribute)               // a line on card screens
ATTRIBUTE(AreaLevelRestrictionAttribute, IntAttribute)  // from which arena on cases hold the item; without it never
ATTRIBUTE(RestrictedToDropAttribute, Attribute)
ATTRIBUTE(MaxLevelEffectAttribute, Attribute)

// In DynamicsTag of a stack: how many there are. Exact up to 16,777,216.
ATTRIBUTE(AmountAttribute, IntAttribute)
// In DynamicsTag of an Inventory: how many units all its stacks together may hold.
ATTRIBUTE(CapacityAttribute, IntAttribute)

// A number on cards that changes nothing: "+5 Style".
class FakeStatAttribute : public Attribute {
    REFLECTED(FakeStatAttribute, Attribute)
    static void Describe(Fields<FakeStatAttribute>& fields);

public:
    int32_t ValueInt() const { return _valueInt; }
    std::string ValueString() const;  // translated
    void SetInstance(const Attribute& other) override;

private:
    int32_t _valueInt = 0;
    std::string _valueString;
};

// The item that a spawned object stands for. It is in the object's ParametersTag.
class ItemAttribute : public ValueHolderAttribute<ItemAttribute, UIDRef<ItemsConfig>> {
    REFLECTED(ItemAttribute, Attribute)
public:
    // Raises the events also for the same item, unless both are no item.
    void SetValue(UIDRef<ItemsConfig> item) override {
        if (item.Id() != 0 || _value.Id() != 0) ValueHolderAttribute::SetValue(std::move(item));
    }
};

// ---- how rare an item, a case or a pool of a case is, from the lowest tier up

ATTRIBUTE(RarityAttribute, SignalAttribute)  // any of them
ATTRIBUTE(CommonRarityAttribute, RarityAttribute)
ATTRIBUTE(UncommonRarityAttribute, RarityAttribute)
ATTRIBUTE(RareRarityAttribute, RarityAttribute)
ATTRIBUTE(EpicRarityAttribute, RarityAttribute)
ATTRIBUTE(LegendaryRarityAttribute, RarityAttribute)
ATTRIBUTE(SuperRarityAttribute, RarityAttribute)

// From 0 for common up to 5. Any other class comes behind them all.
size_t GetRarityTier(const Type& rarity);

// ---- what kind of item it is

// The base of all kinds. It equals only itself.
class ItemTypeAttribute : public SignalAttribute {
    REFLECTED(ItemTypeAttribute, SignalAttribute)
public:
    bool Equals(const Attribute& other) const override { return this == &other; }
};

// The item can be worn, and the equipments config says in which slot. These kinds compare by class.
class EquipmentTypeAttribute : public ItemTypeAttribute {
    REFLECTED(EquipmentTypeAttribute, ItemTypeAttribute)
public:
    bool Equals(const Attribute& other) const override { return Attribute::Equals(other); }
};

ATTRIBUTE(WeaponTypeAttribute, EquipmentTypeAttribute)  // a rifle
ATTRIBUTE(ShotgunTypeAttribute, EquipmentTypeAttribute)
ATTRIBUTE(RocketTypeAttribute, EquipmentTypeAttribute)
ATTRIBUTE(ChestTypeAttribute, EquipmentTypeAttribute)
ATTRIBUTE(PantsTypeAttribute, EquipmentTypeAttribute)
ATTRIBUTE(BootsTypeAttribute, EquipmentTypeAttribute)
ATTRIBUTE(FaceTypeAttribute, EquipmentTypeAttribute)
ATTRIBUTE(HairTypeAttribute, EquipmentTypeAttribute)
ATTRIBUTE(EmojiTypeAttribute, EquipmentTypeAttribute)  // for any of the four emoji slots

}  // namespace game
