/*
 * Two containers keep stacks of items by id. Both look a stack up through FindStack and grow or
 * create one through AddToStack, which needs the injected items manager. The stack changes first
 * and the event goes out last, so listeners already see the new amount. A removal that
 * ContainsItem refuses changes nothing and raises nothing.
 */
#include "game/items/inventories/local_containers.h"

#include "engine/base/register.h"
#include "engine/base/serializer.h"
#include "game/items/items_manager.h"

namespace game {
REGISTER(MonoItemsContainer)
REGISTER(ItemsContainer)

template <class TStacks>
static Item* FindStack(const TStacks& stacks, int32_t itemId) {
    // Find leaves the map as it is, where operator[] would add an entry for an unknown id.
    const auto* item = stacks.Find(itemId);
    return item ? item->get() : nullptr;
}

// An id without a definition still gets a stack: it is kept under itemId, but its own Id() is 0,
// because there was nothing to copy the id from.
template <class TStacks>
static void AddToStack(TStacks& stacks, const ItemsManager& items, int32_t itemId, int32_t amount) {
    if (Item* item = FindStack(stacks, itemId))
        item->ChangeAmount(amount);
    else
        stacks[itemId] = Make<Item>(items.GetItemData(itemId), amount);
}

// ---- MonoItemsContainer

void MonoItemsContainer::Describe(Fields<MonoItemsContainer>& fields) { FIELDS(_id, _items); }

Item* MonoItemsContainer::GetItem(int32_t itemId) const { return FindStack(_items, itemId); }

std::vector<std::shared_ptr<Item>> MonoItemsContainer::GetItems() const { return List(&_items); }

void MonoItemsContainer::AddItem(int32_t itemId, int32_t amount, const PlacementInfo& placement) {
    AddToStack(_items, *_itemsManager, itemId, amount);
    OnItemAdded.Raise(_id, itemId, amount, placement);
}

void MonoItemsContainer::RemoveItem(int32_t itemId, int32_t amount, const PlacementInfo& placement) {
    if (!ContainsItem(itemId, amount)) return;
    GetItem(itemId)->ChangeAmount(-amount);
    OnItemRemoved.Raise(_id, itemId, amount, placement);
}

// ---- ItemsContainer

void ItemsContainer::Describe(Fields<ItemsContainer>& fields) {
    // Only the stacks are described. The id isn't, so it has to come from the constructor.
    fields("_items", &ItemsContainer::_items, Use::Saved, &MapAsPairs);
}

Item* ItemsContainer::GetItem(int32_t itemId) const { return FindStack(_items, itemId); }

// An amount of 0 still asks for a stack: one with 0 units passes, a missing one fails.
bool ItemsContainer::ContainsItem(int32_t itemId, int32_t amount) const {
    const Item* item = GetItem(itemId);
    return item && item->Amount() >= amount;
}

void ItemsContainer::AddItem(int32_t itemId, int32_t amount) {
    AddToStack(_items, *_itemsManager, itemId, amount);
    OnItemAdded.Raise(*this, itemId, amount);
}

void ItemsContainer::RemoveItem(int32_t itemId, int32_t amount) {
    // Passing this check also means that GetItem finds a stack, so its result needs no test.
    // Taking 7 of 5 does nothing; taking 5 of 5 leaves a stack of 0 in the map.
    if (!ContainsItem(itemId, amount)) return;
    GetItem(itemId)->ChangeAmount(-amount);
    OnItemRemoved.Raise(*this, itemId, amount);
}

}  // namespace game
