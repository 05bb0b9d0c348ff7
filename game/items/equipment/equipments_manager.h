#pragma once
// What the player and the opponent of the next duel wear. A slot is named by its class:
//
//     equipments.EquipItem(TypeOf<Emoji2Attribute>(), emojiId);
//     equipments.EquipItem(*card.GetAttribute<StaticsTag, EquipmentTypeAttribute>(), cardId);  // where such items go
//     const int32_t rifle = equipments.GetEquippedItemId(TypeOf<MainWeaponAttribute>());
//
// Characters have slots of their own, which follow these.
#include "engine/scene/container.h"
#include "game/items/equipment/equipment_attributes.h"
#include "game/items/item.h"

namespace game {

class DatabaseManager;
class EquipmentsConfig;
class EquipmentTypeAttribute;
class InventoriesManager;
class ItemsManager;
class UnitsManager;

class EquipmentsManager : public Object, public IInitializable {
    REFLECTED(EquipmentsManager, Object, IInitializable)
public:
    // (slot, true) for a slot of the player; those of the opponent change silently.
    using SlotEvent = Event<const EquipmentAttribute&, bool>;
    SlotEvent OnItemEquipped{Failures::Logged};
    SlotEvent OnItemUnequipped{Failures::Logged};
    SlotEvent OnEquipmentChanged{Failures::Logged};  // after each of both

    void Initialize() override;
    const EquipmentsConfig& Config() const { return *_config; }

    // Nothing happens when the player doesn't own the item or has no such slot. The event first tells what he takes off.
    void EquipItem(const Type& slot, int32_t itemId);
    void EquipItem(const EquipmentTypeAttribute& type, int32_t itemId);
    void EquipItem(const EquipmentAttribute& slot, int32_t itemId) { EquipItem(slot.GetType(), itemId); }
    // The slot gets its default item back.
    void UnequipItem(const Type& slot);
    void UnequipItem(const EquipmentTypeAttribute& type);
    void UnequipItem(const EquipmentAttribute& slot) { UnequipItem(slot.GetType()); }

    bool CheckEquipped(int32_t itemId) const;
    // The player's stack of what is in the slot. None when the slot is empty or the player doesn't own it.
    Item* GetEquippedItem(const Type& slot) const;
    std::shared_ptr<Item> ShareEquippedItem(const Type& slot) const;  // the same, for a caller that keeps it
    Item* GetEquippedItemByType(const EquipmentTypeAttribute& type) const;
    int32_t GetEquippedItemId(const Type& slot) const;  // or 0

    void EnemyEquipItem(const EquipmentTypeAttribute& type, int32_t itemId);  // 0: nothing
    void ResetEnemyEquipment();
    // A new stack with the amount 0 that no inventory holds; none when the slot is empty.
    std::shared_ptr<Item> GetEnemyEquippedItem(const Type& slot) const;
    int32_t GetEnemyEquippedItemId(const Type& slot) const;  // or 0

    // Health and the power of what the player wears.
    int32_t GetPlayerPower() const;

private:
    using Slots = std::vector<std::shared_ptr<EquipmentAttribute>>;

    void Construct(Needs needs) { needs(_config, _databaseManager, _inventoriesManager, _unitsManager, _itemsManager); }
    static Slots Copy(const AttributeGroup& slots);
    static EquipmentAttribute* FindSlot(const Slots& slots, const Type& slot);
    void Restore(EquipmentAttribute& slot, int32_t itemId);
    bool CanWear(const Type& slot, int32_t itemId) const;
    void Save();

    const EquipmentsConfig* _config = nullptr;
    DatabaseManager* _databaseManager = nullptr;
    InventoriesManager* _inventoriesManager = nullptr;
    const UnitsManager* _unitsManager = nullptr;
    const ItemsManager* _itemsManager = nullptr;
    Slots _playerSlots;
    Slots _enemySlots;
    // Saved items that can't be worn in this run, by slot. The save keeps them until the player changes that slot.
    Map<const Type*, int32_t> _skippedItems;
};

}  // namespace game
