/*
 * Keeps two sets of slots, the player's and the opponent's, each copied from defaults in the
 * config. Initialize must run first: it fills both sets and lays the saved items over the
 * player's. From then on each change of a player's slot passes through UnequipItem, and is handed
 * to the save before its events are raised. The slots hold only ids; the stacks stay in the
 * inventories, so a lookup goes from slot class to slot and from its id to the stack.
 */
#include "game/items/equipment/equipments_manager.h"

#include "engine/base/log.h"
#include "engine/base/register.h"
#include "game/combat/combat_attributes.h"
#include "game/core/attributes/common_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/items/equipment/equipments_config.h"
#include "game/items/equipment/equipments_record.h"
#include "game/items/equipment/units_manager.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/items/item_attributes.h"
#include "game/items/items_manager.h"
#include "game/services/saves/database_manager.h"

namespace game {
REGISTER(EquipmentsManager)

EquipmentsManager::Slots EquipmentsManager::Copy(const AttributeGroup& slots) {
    Slots copies;
    // The manager changes its slots in place, so it needs copies; otherwise equipping an item
    // would alter the defaults that UnequipItem relies on.
    for (const auto& slot : slots) copies.push_back(Cast<EquipmentAttribute>(slot->CopyInstance()));
    return copies;
}

void EquipmentsManager::Initialize() {
    // The defaults go in first, so a slot that the save lacks keeps its default.
    _playerSlots = Copy(_config->DefaultEquipmentAttributes());
    ResetEnemyEquipment();

    // Slots are matched by class name, and a saved name that fits no present slot is passed over.
    if (const auto record = _databaseManager->Find<EquipmentsRecord>(_config->EquipmentsDatabaseKey()))
        for (const auto& [className, itemId] : record->slots)
            for (const auto& slot : _playerSlots)
                if (slot->GetType().name == className) Restore(*slot, itemId);
    Save();
}

// The slot begins with its default. A player whose rifle is missing could not shoot, so he uses the default one for as
// long as that lasts. In play, only a slot whose default is no item is ever empty.
void EquipmentsManager::Restore(EquipmentAttribute& slot, int32_t itemId) {
    // A saved 0 leaves the default in place: with the default 5 the slot still holds 5, and Save
    // then writes 5.
    if (itemId == 0 || itemId == slot.Value().Id()) return;
    if (CanWear(slot.GetType(), itemId)) return slot.UpdateValue(itemId);
    Log::Warning("The saved item " + std::to_string(itemId) + " of the slot " + std::string(slot.GetType().name) +
                 " can't be worn; the default takes its place");
    _skippedItems[&slot.GetType()] = itemId;
}

bool EquipmentsManager::CanWear(const Type& slot, int32_t itemId) const {
    const ItemData* item = _itemsManager->GetItemData(itemId);
    if (!item || !_inventoriesManager->ContainsItem(itemId)) return false;
    const auto* type = item->GetAttribute<StaticsTag, EquipmentTypeAttribute>();
    const Type* usualSlot = type ? _config->GetSlot(type->GetType()) : nullptr;
    // Slots with the same direct base are interchangeable: an item whose usual slot is
    // Emoji1Attribute also fits Emoji4Attribute, but one for ChestAttribute doesn't fit
    // FaceAttribute.
    if (usualSlot) return usualSlot->base == slot.base;
    return !slot.IsA(TypeOf<WeaponAttribute>());  // scopes have no type, but every weapon has one
}

void EquipmentsManager::Save() {
    EquipmentsRecord record;
    for (const auto& slot : _playerSlots) {
        // A skipped id goes before the slot's own: if 12 was saved but can't be worn and the
        // default is 5, the player wears 5 and the record keeps 12.
        const int32_t* skipped = _skippedItems.Find(&slot->GetType());
        record.slots.push_back({std::string(slot->GetType().name), skipped ? *skipped : slot->Value().Id()});
    }
    _databaseManager->ProvideByQueue(_config->EquipmentsDatabaseKey(), record);
}

EquipmentAttribute* EquipmentsManager::FindSlot(const Slots& slots, const Type& slot) {
    // Only the exact class matches, so asking for WeaponAttribute doesn't find the
    // MainWeaponAttribute slot.
    for (const auto& present : slots)
        if (&present->GetClass() == &slot) return present.get();
    return nullptr;
}

void EquipmentsManager::EquipItem(const Type& slotType, int32_t itemId) {
    EquipmentAttribute* slot = FindSlot(_playerSlots, slotType);
    if (!slot || !_inventoriesManager->ContainsItem(itemId)) return;
    // This has to come before the new id is written, because it finds the old stack through the
    // slot's value to take off its mark. It also saves and raises its own events, during which the
    // slot holds the default.
    UnequipItem(slotType);
    slot->UpdateValue(itemId);
    // An item without a stack in the equipment inventory is still equipped, only without the mark.
    if (Item* item = _inventoriesManager->GetItem(_config->EquipmentsInventoryId(), itemId))
        item->AddAttribute<DynamicsTag, SelectedStatusAttribute>();
    // UnequipItem has already handed over a record with the default in this slot; this one carries
    // the new item.
    Save();
    OnItemEquipped.Raise(*slot, true);
    OnEquipmentChanged.Raise(*slot, true);
}

void EquipmentsManager::EquipItem(const EquipmentTypeAttribute& type, int32_t itemId) {
    if (const Type* slot = _config->GetSlot(type.GetType())) EquipItem(*slot, itemId);
}

void EquipmentsManager::UnequipItem(const Type& slotType) {
    EquipmentAttribute* slot = FindSlot(_playerSlots, slotType);
    if (!slot) return;
    // The slot must still hold the old id here, since the stack is looked up by it.
    if (Item* item = GetEquippedItem(slotType)) item->RemoveAttribute<DynamicsTag, SelectedStatusAttribute>();
    // The value is reset inside the same slot object, so the pointer that EquipItem holds across
    // this call stays usable.
    for (const auto& byDefault : _config->DefaultEquipmentAttributes())
        if (&byDefault->GetClass() == &slotType) slot->SetInstance(*byDefault);
    // Otherwise Save would go on writing the skipped id in place of what the player chooses next.
    _skippedItems.Remove(&slotType);
    Save();
    OnItemUnequipped.Raise(*slot, true);
    OnEquipmentChanged.Raise(*slot, true);
}

void EquipmentsManager::UnequipItem(const EquipmentTypeAttribute& type) {
    if (const Type* slot = _config->GetSlot(type.GetType())) UnequipItem(*slot);
}

// Compares bare ids and doesn't ask for a stack, so 0 gives true as soon as one slot is empty.
bool EquipmentsManager::CheckEquipped(int32_t itemId) const {
    return std::ranges::any_of(_playerSlots, [&](const auto& slot) { return slot->Value().Id() == itemId; });
}

Item* EquipmentsManager::GetEquippedItem(const Type& slot) const { return ShareEquippedItem(slot).get(); }

std::shared_ptr<Item> EquipmentsManager::ShareEquippedItem(const Type& slotType) const {
    const EquipmentAttribute* slot = FindSlot(_playerSlots, slotType);
    return slot ? _inventoriesManager->ShareItem(_config->EquipmentsInventoryId(), slot->Value()) : nullptr;
}

Item* EquipmentsManager::GetEquippedItemByType(const EquipmentTypeAttribute& type) const {
    const Type* slot = _config->GetSlot(type.GetType());
    return slot ? GetEquippedItem(*slot) : nullptr;
}

int32_t EquipmentsManager::GetEquippedItemId(const Type& slot) const {
    // An id in the slot isn't enough: without a stack in the equipment inventory the result is 0.
    // The second search can't fail, because GetEquippedItem has found the same slot.
    return GetEquippedItem(slot) ? FindSlot(_playerSlots, slot)->Value().Id() : 0;
}

void EquipmentsManager::EnemyEquipItem(const EquipmentTypeAttribute& type, int32_t itemId) {
    const Type* slotType = _config->GetSlot(type.GetType());
    // A type that has no slot in the config, or whose slot the opponent lacks, changes nothing.
    if (auto* slot = slotType ? FindSlot(_enemySlots, *slotType) : nullptr) slot->UpdateValue(itemId);
}

std::shared_ptr<Item> EquipmentsManager::GetEnemyEquippedItem(const Type& slot) const {
    const int32_t itemId = GetEnemyEquippedItemId(slot);
    return itemId == 0 ? nullptr : Make<Item>(UID::FromId(itemId));
}

// Replaces the whole set, so nothing that the last opponent wore remains.
void EquipmentsManager::ResetEnemyEquipment() { _enemySlots = Copy(_config->DefaultEnemyEquipmentAttributes()); }

int32_t EquipmentsManager::GetEnemyEquippedItemId(const Type& slotType) const {
    const EquipmentAttribute* slot = FindSlot(_enemySlots, slotType);
    return slot ? slot->Value().Id() : 0;
}

// Starts from the health of the first player unit, or 0 without one, and converts the sum once at
// the end. Health 100 with items of power 20 and 35 gives 155; a slot whose item has no power adds
// nothing.
int32_t EquipmentsManager::GetPlayerPower() const {
    float power = 0;
    if (const auto players = _unitsManager->GetPlayerDatas(); !players.empty())
        if (const auto* health = players.front()->GetAttribute<CharacteristicsTag, HealthAttribute>())
            power = health->Value();
    for (const Type* slot : _config->PlayerPowerCalculatorAttributes()) {
        const ItemData* item = _itemsManager->GetItemData(GetEquippedItemId(*slot));
        const auto* itemPower = item ? item->GetAttribute<CharacteristicsTag, PowerAttribute>() : nullptr;
        if (itemPower) power += itemPower->Value();
    }
    return ToInteger(power);
}

}  // namespace game
