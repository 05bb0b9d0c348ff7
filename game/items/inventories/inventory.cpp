/*
 * Gives scene objects a view of two inventories in the manager, a main one and a buffer. Reading
 * looks the stacks up there each time, and adding first checks the capacity. The manager's events
 * are passed on while the component is enabled; while it is disabled, AddItem and RemoveItem raise
 * the component's own events themselves.
 */
#include "game/items/inventories/inventory.h"

#include "engine/base/register.h"
#include "game/core/attributes/tags.h"
#include "game/items/item_attributes.h"

namespace game {

REGISTER(Inventory)
void Inventory::Describe(Fields<Inventory>& fields) { FIELDS(_inventoryId, _buferInventoryId, _capacityAttribute); }

void Inventory::OnEnable() {
    const auto capacities = GetAttributes<DynamicsTag, CapacityAttribute>();
    // Runs on each enabling, but a capacity that is already set stays.
    if (!_capacityAttribute && !capacities.empty()) _capacityAttribute = capacities.front();
    Relay(_inventoriesManager->OnItemAdded, OnItemAdded);
    Relay(_inventoriesManager->OnItemRemoved, OnItemRemoved);
}

// The handler keeps a reference to the target event, so that event must live as long as the
// subscription. Here it is a member of the same component.
void Inventory::Relay(const ItemEvent& from, const ItemEvent& to) {
    WhileEnabled(from.Subscribe(
        [this, &to](int32_t inventoryId, int32_t itemId, int32_t amount, const PlacementInfo& placement) {
            // The manager announces changes of all inventories, so those of others are dropped
            // here.
            if (inventoryId == _inventoryId.Id()) to.Raise(inventoryId, itemId, amount, placement);
        }));
}

// ---- reading

const Inventory::Stacks* Inventory::GetStacks(int32_t inventoryId) const {
    return _inventoriesManager ? _inventoriesManager->GetItems(inventoryId) : nullptr;
}

Item* Inventory::GetItem(int32_t itemId) const {
    return _inventoriesManager ? _inventoriesManager->GetItem(_inventoryId, itemId) : nullptr;
}

Item* Inventory::GetTempItem(int32_t itemId) const {
    return _inventoriesManager ? _inventoriesManager->GetItem(_buferInventoryId, itemId) : nullptr;
}

int32_t Inventory::GetTempItemAmount(int32_t itemId) const {
    const Item* item = GetTempItem(itemId);
    return item ? item->Amount() : 0;
}

std::vector<std::shared_ptr<Item>> Inventory::GetItems() const { return List(Items()); }

int32_t Inventory::CountUnits(const Stacks* stacks) {
    // Two stacks of 2,000,000,000 already exceed 32 bits, so the sum is built as a double.
    double units = 0;
    if (stacks)
        for (const auto& [itemId, item] : *stacks) units += item->Amount();
    return ToInteger(units);
}

bool Inventory::HasRoom(const Stacks* stacks, int32_t amount) const {
    // With a capacity of 50 and 45 units held, 5 more fit and 6 don't. The sum is 64 bits wide, so
    // a large amount can't wrap round and seem to fit.
    return !_capacityAttribute || _capacityAttribute->Value() >= int64_t{amount} + CountUnits(stacks);
}

// ---- changing; while the component is enabled, the relay announces its changes too

void Inventory::AddItem(int32_t itemId, int32_t amount, const PlacementInfo& placement) {
    if (!_inventoriesManager || !CanAdd(amount)) return;
    // Read before the change, because a subscriber may switch the component on or off during it.
    // Asking afterwards could announce the change twice or not at all.
    const bool isRelayed = IsActiveAndEnabled();
    _inventoriesManager->AddItem(_inventoryId, itemId, amount, placement);
    if (!isRelayed) OnItemAdded.Raise(_inventoryId, itemId, amount, placement);
}

void Inventory::RemoveItem(int32_t itemId, int32_t amount, const PlacementInfo& placement) {
    // Also false without a manager, as GetItem then finds nothing, so the calls below have one.
    if (!ContainsItem(itemId, amount)) return;
    const bool isRelayed = IsActiveAndEnabled();
    _inventoriesManager->RemoveItem(_inventoryId, itemId, amount, placement);
    // The manager checks the buffer separately. If it holds 4, removing 3 leaves 1, while removing
    // 6 leaves all 4.
    _inventoriesManager->RemoveItem(_buferInventoryId, itemId, amount, placement);
    if (!isRelayed) OnItemRemoved.Raise(_inventoryId, itemId, amount, placement);
}

void Inventory::RemoveAllItems() {
    // The loop dereferences the map, which is none for an unknown inventory.
    if (!Items()) return;
    // The loop walks a copy, because a subscriber may add a stack.
    for (const auto& [itemId, item] : Stacks(*Items())) RemoveItem(itemId, item->Amount(), "inventory_clear");
}

void Inventory::AddTempItem(int32_t itemId, int32_t amount, const PlacementInfo& placement) {
    if (_inventoriesManager && CanAddTemp(amount))
        _inventoriesManager->AddItem(_buferInventoryId, itemId, amount, placement);
}

}  // namespace game
