/*
 * Holds what the player and the opponent wear as two sets of slot attributes that start as copies
 * of the config's defaults. Initialize has to run before the other calls; it takes over those
 * saved items that still pass IsThere. Equipping first unequips, so the slot goes through its
 * default, and both steps save before they raise events. A slot stores only an id, and the stack
 * and its selected mark live in the equipment inventory.
 */
#include "game/items/equipments_manager.h"

#include "engine/base/register.h"
#include "game/combat/combat_attributes.h"
#include "game/core/common_attributes.h"
#include "game/core/tags.h"
#include "game/items/equipments_config.h"
#include "game/items/inventories_manager.h"
#include "game/items/item_attributes.h"
#include "game/items/items_manager.h"
#include "game/services/saves/database_manager.h"
#include "game/units/units_manager.h"

namespace game {
REGISTER(EquipmentsManager)

void EquipmentsManager::Construct(EquipmentsConfig& config, DatabaseManager& saves, InventoriesManager& inventories,
                                  UnitsManager& units, ItemsManager& items) {
    _config = &config;
    _saves = &saves;
    _inventories = &inventories;
    _units = &units;
    _items = &items;
}

EquipmentsManager::Slots EquipmentsManager::Copy(const AttributeGroup& slots) {
    Slots copies;
    // Slots are changed in place later, so the config's own defaults must not be shared with them.
    for (const auto& slot : slots) copies.push_back(Cast<EquipmentAttribute>(slot->CopyInstance()));
    return copies;
}

void EquipmentsManager::Initialize() {
    *_playerSlots = Copy(_config->DefaultEquipmentAttributes());
    ResetEnemyEquipment();

    const std::string& key = _config->EquipmentsDatabaseKey();
    if (const auto saved = _saves->Find<Slots>(key))
        for (const auto& slot : *saved) {
            // A saved entry may be null or of a class that has no default slot; both are passed
            // over.
            auto* present = slot ? FindSlot(*_playerSlots, slot->GetType()) : nullptr;
            if (present && IsThere(*slot)) present->SetInstance(*slot);
        }
    // Writes the merged set, so a saved item that was turned down gives way to the default in the
    // save too.
    Save();
}

// Items go with new versions of the game; who had one on wears the default again.
bool EquipmentsManager::IsThere(const EquipmentAttribute& slot) const {
    const ItemData* item = _items->GetItemData(slot.Value());
    const auto* type = item ? item->GetAttribute<StaticsTag, EquipmentTypeAttribute>() : nullptr;
    const Type* usualSlot = type ? _config->GetSlot(type->GetType()) : nullptr;
    // An item without a type, or whose type has no slot, is refused. Otherwise slots with the same
    // direct base will do: an item that usually goes into Emoji1Attribute may stay in
    // Emoji3Attribute, but not in HairAttribute.
    return usualSlot && usualSlot->base == slot.GetType().base && _inventories->ContainsItem(slot.Value());
}

void EquipmentsManager::Save() { _saves->ProvideByQueue(_config->EquipmentsDatabaseKey(), _playerSlots); }

EquipmentAttribute* EquipmentsManager::FindSlot(const Slots& slots, const Type& slot) {
    for (const auto& present : slots)
        if (&present->GetClass() == &slot) return present.get();
    return nullptr;
}

void EquipmentsManager::EquipItem(const Type& slotType, int32_t itemId) {
    EquipmentAttribute* slot = FindSlot(*_playerSlots, slotType);
    // Both checks precede any change, so a refused item leaves the old one on.
    if (!slot || !_inventories->ContainsItem(itemId)) return;
    // Must run while the slot still holds the old id, or the old stack would keep its selected
    // mark.
    UnequipItem(slotType);
    // If the item is the default, UnequipItem has already put it there and this changes nothing;
    // the events below are raised all the same.
    slot->SetValue(itemId);
    if (Item* item = _inventories->GetItem(_config->EquipmentsInventoryId(), itemId))
        item->AddAttribute<DynamicsTag, SelectedStatusAttribute>();
    // The save made inside UnequipItem was for the default, so the new item needs one of its own.
    Save();
    OnItemEquipped.Raise(*slot, true);
    OnEquipmentChanged.Raise(*slot, true);
}

void EquipmentsManager::EquipItem(const EquipmentTypeAttribute& type, int32_t itemId) {
    if (const Type* slot = _config->GetSlot(type.GetType())) EquipItem(*slot, itemId);
}

void EquipmentsManager::UnequipItem(const Type& slotType) {
    EquipmentAttribute* slot = FindSlot(*_playerSlots, slotType);
    if (!slot) return;
    // Comes before the reset, since the stack is found through the id that the slot is about to
    // lose.
    if (Item* item = GetEquippedItem(slotType)) item->RemoveAttribute<DynamicsTag, SelectedStatusAttribute>();
    // Only the value is replaced; the slot object stays, and EquipItem goes on using its pointer
    // after this call.
    for (const auto& byDefault : _config->DefaultEquipmentAttributes())
        if (&byDefault->GetClass() == &slotType) slot->SetInstance(*byDefault);
    Save();
    OnItemUnequipped.Raise(*slot, true);
    OnEquipmentChanged.Raise(*slot, true);
}

void EquipmentsManager::UnequipItem(const EquipmentTypeAttribute& type) {
    if (const Type* slot = _config->GetSlot(type.GetType())) UnequipItem(*slot);
}

bool EquipmentsManager::CheckEquipped(int32_t itemId) const {
    // Ownership plays no part here, and an id of 0 matches an empty slot.
    return std::ranges::any_of(*_playerSlots, [&](const auto& slot) { return slot->Value().Id() == itemId; });
}

Item* EquipmentsManager::GetEquippedItem(const Type& slotType) const {
    const EquipmentAttribute* slot = FindSlot(*_playerSlots, slotType);
    return slot ? _inventories->GetItem(_config->EquipmentsInventoryId(), slot->Value()) : nullptr;
}

Item* EquipmentsManager::GetEquippedItemByType(const EquipmentTypeAttribute& type) const {
    const Type* slot = _config->GetSlot(type.GetType());
    return slot ? GetEquippedItem(*slot) : nullptr;
}

int32_t EquipmentsManager::GetEquippedItemId(const Type& slot) const {
    // Gives 0 when the slot is unknown or the equipment inventory has no stack of its item, so a
    // default that the player doesn't own counts as nothing. The first call has proved that the
    // slot exists, so the second search needs no check.
    return GetEquippedItem(slot) ? FindSlot(*_playerSlots, slot)->Value().Id() : 0;
}

void EquipmentsManager::EnemyEquipItem(const Type& slotType, int32_t itemId) {
    // The opponent's slots take the id without a check of ownership, and nothing is saved or
    // raised here.
    if (auto* slot = FindSlot(_enemySlots, slotType)) slot->SetValue(itemId);
}

void EquipmentsManager::ResetEnemyEquipment() { _enemySlots = Copy(_config->DefaultEnemyEquipmentAttributes()); }

int32_t EquipmentsManager::GetEnemyEquippedItemId(const Type& slotType) const {
    const EquipmentAttribute* slot = FindSlot(_enemySlots, slotType);
    return slot ? slot->Value().Id() : 0;
}

// Adds the power of what is in the configured slots to the health of the first player unit: 80
// with items of 15 and 25 gives 120. Without a player unit the sum begins at 0, and an item
// without power adds nothing.
int32_t EquipmentsManager::GetPlayerPower() const {
    float power = 0;
    if (const auto players = _units->GetPlayerDatas(); !players.empty())
        if (const auto* health = players.front()->GetAttribute<CharacteristicsTag, HealthAttribute>())
            power = health->Value();
    for (const Type* slot : _config->PlayerPowerCalculatorAttributes()) {
        const ItemData* item = _items->GetItemData(GetEquippedItemId(*slot));
        const auto* itemPower = item ? item->GetAttribute<CharacteristicsTag, PowerAttribute>() : nullptr;
        if (itemPower) power += itemPower->Value();
    }
    return ToInteger(power);
}

}  // namespace game
