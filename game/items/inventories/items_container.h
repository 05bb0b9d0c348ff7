#pragma once
// Anything that holds stacks of items: the player's inventories, scene objects that trade.
#include <algorithm>
#include <cstdint>
#include <vector>

#include "engine/base/event.h"
#include "game/items/inventories/placement_info.h"
#include "game/items/item.h"

namespace game {

class IItemsContainer {
public:
    using ItemEvent = Event<int32_t, int32_t, int32_t, const PlacementInfo&>;  // inventory, item, amount, where

    virtual ~IItemsContainer() = default;

    // After the change; the amount is its size. What one subscriber throws is logged, the others are still called.
    ItemEvent OnItemAdded{Failures::Logged};
    ItemEvent OnItemRemoved{Failures::Logged};

    virtual Item* GetItem(int32_t itemId) const = 0;  // or none
    virtual std::vector<std::shared_ptr<Item>> GetItems() const = 0;
    virtual void AddItem(int32_t itemId, int32_t amount, const PlacementInfo& placement) = 0;
    // Removes nothing when there are fewer. An empty stack stays.
    virtual void RemoveItem(int32_t itemId, int32_t amount, const PlacementInfo& placement) = 0;

    // These take the id and the amount from a stack. They ignore a stack without an id or with less than 1.
    void AddItem(const Item& item, const PlacementInfo& placement) {
        if (item.Id() != 0 && item.Amount() > 0) AddItem(item.Id(), item.Amount(), placement);
    }
    void RemoveItem(const Item& item, const PlacementInfo& placement) {
        if (item.Id() != 0 && item.Amount() > 0) RemoveItem(item.Id(), item.Amount(), placement);
    }

    int32_t GetItemAmount(int32_t itemId) const {
        const Item* item = GetItem(itemId);
        return item ? item->Amount() : 0;
    }
    // Whether there is a stack of so many; an empty one counts when no amount is asked for.
    bool ContainsItem(int32_t itemId, int32_t amount = 0) const {
        const Item* item = GetItem(itemId);
        return item && item->Amount() >= amount;
    }
    bool ContainsItem(const Item& item) const {
        return item.Id() != 0 && ContainsItem(item.Id(), std::max(item.Amount(), 0));
    }
    void RemoveAllItem(int32_t itemId, const PlacementInfo& placement) {
        RemoveItem(itemId, GetItemAmount(itemId), placement);
    }

protected:
    // The stacks of a map, which may be none.
    template <class TStacks>
    static std::vector<std::shared_ptr<Item>> List(const TStacks* stacks) {
        std::vector<std::shared_ptr<Item>> items;
        if (stacks)
            for (const auto& [itemId, item] : *stacks) items.push_back(item);
        return items;
    }
};

}  // namespace game
