#pragma once
// These containers keep their stacks themselves, outside the player's inventories.
#include "engine/scene/component.h"
#include "game/items/inventories/items_container.h"

namespace game {

class ItemsConfig;
class ItemsManager;

// A scene object keeps items in this container. Content may give it some to begin with.
class MonoItemsContainer : public Component, public IItemsContainer {
    REFLECTED(MonoItemsContainer, Component, IItemsContainer)
    static void Describe(Fields<MonoItemsContainer>& fields);

public:
    using Stacks = Map<UIDRef<ItemsConfig>, std::shared_ptr<Item>>;  // Content names the items.

    const UID& Id() const { return _id; }  // Its events carry this id in place of an inventory's.
    const Stacks& Items() const { return _items; }

    using IItemsContainer::AddItem;
    using IItemsContainer::RemoveItem;
    Item* GetItem(int32_t itemId) const override;
    std::vector<std::shared_ptr<Item>> GetItems() const override;
    void AddItem(int32_t itemId, int32_t amount, const PlacementInfo& placement) override;
    void RemoveItem(int32_t itemId, int32_t amount, const PlacementInfo& placement) override;

private:
    void Construct(Needs needs) { needs(_itemsManager); }

    UID _id;
    Stacks _items;
    const ItemsManager* _itemsManager = nullptr;
};

// Code keeps items in this container. Its creator injects it, and may save it in a record.
class ItemsContainer : public Object {
    REFLECTED(ItemsContainer, Object)
    static void Describe(Fields<ItemsContainer>& fields);

public:
    using Stacks = Map<int32_t, std::shared_ptr<Item>>;  // by the item's id

    Event<ItemsContainer&, int32_t, int32_t> OnItemAdded, OnItemRemoved;  // (container, item, amount)

    explicit ItemsContainer(int32_t id = 0) : _id(id) {}

    int32_t Id() const { return _id; }
    const Stacks& Items() const { return _items; }

    Item* GetItem(int32_t itemId) const;  // or none
    // Unlike the other containers, this one doesn't count an empty stack.
    bool ContainsItem(int32_t itemId) const { return ContainsItem(itemId, 1); }
    bool ContainsItem(int32_t itemId, int32_t amount) const;
    void AddItem(int32_t itemId, int32_t amount);
    void RemoveItem(int32_t itemId, int32_t amount);  // Nothing happens when there are fewer.

private:
    void Construct(Needs needs) { needs(_itemsManager); }

    int32_t _id;
    Stacks _items;
    const ItemsManager* _itemsManager = nullptr;
};

}  // namespace game
