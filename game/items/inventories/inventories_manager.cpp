/*
 * Holds the player's stacks in a map from inventory to item to shared stack, and passes that map
 * to the database. Initialize fills it from the save or, without one, from the config, and has to
 * run before the other calls can find anything. Overloads without an inventory forward to the
 * default one. AddItem and RemoveItem change a stack, ask for a save and raise the event, and
 * SetItemAmount works through them. The purchase methods turn the whole map into text and later
 * bring the live stacks back to it.
 */
#include "game/items/inventories/inventories_manager.h"

#include <optional>
#include <stdexcept>

#include "engine/base/log.h"
#include "engine/base/numbers.h"
#include "engine/base/register.h"
#include "engine/base/serializer.h"
#include "game/core/attributes/tags.h"
#include "game/core/ids/constants.h"
#include "game/items/inventories/inventories_config.h"
#include "game/items/items_manager.h"
#include "game/services/saves/database_manager.h"

namespace game {
REGISTER(InventoriesManager)

namespace {

// Points at the map's own shared_ptr, so a caller can take the bare item or a share in it. The
// result is none both for a missing inventory and for a missing stack.
const std::shared_ptr<Item>* FindStack(const InventoriesManager::Stacks* stacks, int32_t itemId) {
    return stacks ? stacks->Find(itemId) : nullptr;
}

// A save may have a stack without content.
void RemoveEmptyStacks(InventoriesManager::Inventories& inventories) {
    // The inner loop walks a copy, because Remove changes the map itself.
    for (auto& [id, stacks] : inventories)
        for (const auto& [itemId, item] : InventoriesManager::Stacks(stacks))
            if (!item) stacks.Remove(itemId);
}

// A stack repeats the id under which it is kept. Where a damaged save has two different ones, the key counts.
void RestoreIds(InventoriesManager::Inventories& inventories, const ItemsManager& items) {
    // A stack of 30 kept under 5 that calls itself 7 becomes a new stack of 30 with id 5; only the
    // amount is carried over. A key for which there is no item data leaves its stack as it is.
    for (auto& [id, stacks] : inventories)
        for (auto& [itemId, item] : stacks)
            if (item->Id() != itemId && items.GetItemData(itemId))
                item = Make<Item>(items.GetItemData(itemId), item->Amount());
}

}  // namespace

void InventoriesManager::Initialize() {
    const std::string& key = _config->InventoryDatabaseKey();
    // A stack that has run down to 0 still counts as contained, so a starting item that was used
    // up isn't given again. A missing one comes in with 1, whatever amount the config lists.
    if (const auto saved = _databaseManager->Find<Inventories>(key)) {
        // This has to come first, because RestoreIds reads the id of each stack and would
        // dereference an empty pointer.
        RemoveEmptyStacks(*saved);
        RestoreIds(*saved, *_itemsManager);
        *_inventories = std::move(*saved);
        // What came into the game after this player did.
        if (const auto* initial = _config->InitialItems().Find(Constants::BaseInventoryId))
            for (const ItemParameters& item : *initial)
                if (!ContainsItem(item.ItemIdRef)) AddItem(item.ItemIdRef, 1, {});
    } else {
        AddInitialItems();
        Save();
    }
    // The index operator creates an inventory that isn't there yet and leaves the others alone, so
    // GetItems returns an empty map instead of none for each configured id.
    for (const UIDInfo& inventory : _config->GetIds()) (*_inventories)[inventory.Id.Id()];
}

// Writes straight into the map, so unlike AddItem it raises no event and marks nothing as new. If
// a list names an item twice, the later entry replaces the earlier one.
void InventoriesManager::AddInitialItems() {
    for (const auto& [inventory, items] : _config->InitialItems()) {
        Stacks& stacks = (*_inventories)[inventory];
        for (const ItemParameters& item : items)
            if (item.ItemIdRef.Id() != 0) stacks[item.ItemIdRef] = MakeItem(item.ItemIdRef, item.Amount);
    }
}

std::shared_ptr<Item> InventoriesManager::MakeItem(int32_t itemId, int32_t amount) const {
    return Make<Item>(_itemsManager->GetItemData(itemId), amount);
}

void InventoriesManager::Save() { _databaseManager->ProvideByQueue(_config->InventoryDatabaseKey(), _inventories); }

void InventoriesManager::SaveImmediately() {
    _databaseManager->ProvideImmediatly(_config->InventoryDatabaseKey(), _inventories);
}

int32_t InventoriesManager::OrDefault(int32_t inventoryId) const {
    return inventoryId != 0 ? inventoryId : _config->InventoryDefaultId();
}

Item* InventoriesManager::GetItem(int32_t itemId) const { return GetItem(_config->InventoryDefaultId(), itemId); }

Item* InventoriesManager::GetItem(int32_t inventoryId, int32_t itemId) const {
    const auto* item = FindStack(GetItems(inventoryId), itemId);
    return item ? item->get() : nullptr;
}

std::shared_ptr<Item> InventoriesManager::ShareItem(int32_t itemId) const {
    return ShareItem(_config->InventoryDefaultId(), itemId);
}

std::shared_ptr<Item> InventoriesManager::ShareItem(int32_t inventoryId, int32_t itemId) const {
    const auto* item = FindStack(GetItems(inventoryId), itemId);
    // The caller becomes a co-owner, so the stack outlives its removal from the map.
    return item ? *item : nullptr;
}

std::vector<std::shared_ptr<Item>> InventoriesManager::GetItems() const {
    return List(GetItems(_config->InventoryDefaultId()));
}

const InventoriesManager::Stacks* InventoriesManager::GetItems(int32_t inventoryId) const {
    return _inventories->Find(inventoryId);
}

int32_t InventoriesManager::GetItemAmount(int32_t inventoryId, int32_t itemId) const {
    const Item* item = GetItem(inventoryId, itemId);
    return item ? item->Amount() : 0;
}

// A negative amount is raised to 0, so a stack of -3 only asks whether the item is there. Id 0 is
// never contained.
bool InventoriesManager::ContainsItem(int32_t inventoryId, const Item& item) const {
    return item.Id() != 0 && ContainsItem(inventoryId, item.Id(), std::max(item.Amount(), 0));
}

bool InventoriesManager::ContainsItem(int32_t inventoryId, int32_t itemId, int32_t amount) const {
    const Item* item = GetItem(inventoryId, itemId);
    return item && item->Amount() >= amount;
}

void InventoriesManager::AddItem(int32_t itemId, int32_t amount, const PlacementInfo& placement) {
    AddItem(_config->InventoryDefaultId(), itemId, amount, placement);
}

void InventoriesManager::AddItem(int32_t inventoryId, int32_t itemId, int32_t amount, const PlacementInfo& placement) {
    if (Item* item = GetItem(inventoryId, itemId)) {
        // The stack changes in place, so pointers that were handed out earlier show the new
        // amount.
        item->ChangeAmount(amount);
    } else {
        const auto added = MakeItem(itemId, amount);
        // The mark is set before the stack enters the map and before subscribers hear of it.
        added->AddAttribute<DynamicsTag, NewItemAttribute>();
        (*_inventories)[inventoryId][itemId] = added;
    }
    Save();
    OnItemAdded.Raise(inventoryId, itemId, amount, placement);
}

void InventoriesManager::RemoveItem(int32_t itemId, int32_t amount, const PlacementInfo& placement) {
    RemoveItem(_config->InventoryDefaultId(), itemId, amount, placement);
}

void InventoriesManager::RemoveItem(int32_t inventoryId, int32_t itemId, int32_t amount,
                                    const PlacementInfo& placement) {
    // Too few means no change, no event and no save. The check also guarantees that the next line
    // finds a stack.
    if (!ContainsItem(inventoryId, itemId, amount)) return;
    GetItem(inventoryId, itemId)->ChangeAmount(-amount);
    OnItemRemoved.Raise(inventoryId, itemId, amount, placement);
    // Reached even if a subscriber throws, because the event logs such failures.
    Save();
}

void InventoriesManager::SetItemAmount(int32_t itemId, int32_t amount, const PlacementInfo& placement) {
    SetItemAmount(_config->InventoryDefaultId(), itemId, amount, placement);
}

void InventoriesManager::SetItemAmount(int32_t inventoryId, int32_t itemId, int32_t amount,
                                       const PlacementInfo& placement) {
    // The difference of two 32-bit numbers may not fit into 32 bits, but a double holds it
    // exactly. With 30 in stock, a target of 100 adds 70 and a target of 10 removes 20.
    const double difference = static_cast<double>(amount) - GetItemAmount(inventoryId, itemId);
    // Equal amounts take the second branch with 0, which raises a removal of 0 if the stack
    // exists.
    if (difference > 0)
        AddItem(inventoryId, itemId, ToInteger(difference), placement);
    else
        RemoveItem(inventoryId, itemId, ToInteger(-difference), placement);
}

std::string InventoriesManager::CapturePurchaseState() const { return ToJson(*_inventories); }

void InventoriesManager::RestorePurchaseState(std::string_view state) {
    // The amount is signed: above 0 for what came back, below 0 for what was taken away.
    struct Change {
        int32_t inventoryId, itemId, amount;
    };
    // Differences are collected here and told at the end, when all the inventories are restored.
    std::vector<Change> changes;
    std::optional<Inventories> snapshot = FromJson<std::optional<Inventories>>(state);
    // Thrown before the live map is touched.
    if (!snapshot) throw std::runtime_error("Purchase inventory snapshot is invalid.");
    Inventories& kept = *snapshot;
    RemoveEmptyStacks(kept);
    // A copy: who hears of an amount may add items.
    for (const auto& [inventoryId, stacks] : Inventories(*_inventories)) {
        const Stacks* keptStacks = kept.Find(inventoryId);
        for (const auto& [itemId, item] : stacks) {
            const auto* keptItem = keptStacks ? keptStacks->Find(itemId) : nullptr;
            // What the snapshot doesn't know goes down to 0. This covers both a new stack and a
            // whole new inventory.
            const int32_t amount = keptItem ? (*keptItem)->Amount() : 0;
            // With 100 in the snapshot and 150 now, the difference is -50, later told as a removal
            // of 50.
            if (const int32_t difference = amount - item->Amount(); difference != 0) {
                try {
                    // Sets the live stack instead of replacing it, so whoever shares it sees the
                    // restored amount. A stack about to leave the map is set to 0 first for the
                    // same reason.
                    item->SetAmount(amount);
                } catch (...) {
                    // If the amount wasn't reached, the restoring itself has failed. The exception
                    // then leaves the method with the earlier changes in place and none of the
                    // collected differences told.
                    if (item->Amount() != amount) throw;
                    Log::Exception();  // A subscriber failed after the amount had been set.
                }
                changes.push_back({inventoryId, itemId, difference});
            }
            if (!keptItem) (*_inventories)[inventoryId].Remove(itemId);
        }
        if (!keptStacks) _inventories->Remove(inventoryId);
    }
    // The second pass brings back what the live map lacks. Such a stack is the one read from the
    // snapshot, and its whole amount counts as the difference.
    for (const auto& [inventoryId, keptStacks] : kept) {
        Stacks& stacks = (*_inventories)[inventoryId];
        for (const auto& [itemId, item] : keptStacks)
            if (stacks.Add(itemId, item)) changes.push_back({inventoryId, itemId, item->Amount()});
    }
    for (const auto& [inventoryId, itemId, amount] : changes) {
        // An empty stack that was brought back has a difference of 0 and is told to nobody.
        if (amount > 0)
            OnItemAdded.Raise(inventoryId, itemId, amount, "purchase_rollback");
        else if (amount < 0)
            OnItemRemoved.Raise(inventoryId, itemId, -amount, "purchase_rollback");
    }
}

}  // namespace game
