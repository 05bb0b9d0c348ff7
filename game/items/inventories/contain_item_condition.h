#pragma once
#include "game/core/conditions/condition.h"
#include "game/items/inventories/items_container.h"

namespace game {

class ItemsConfig;

// A container holds so many of an item: the player's inventories, unless code or a scene names another one.
class ContainItemCondition : public ValueCondition {
    REFLECTED(ContainItemCondition, ValueCondition)
    static void Describe(Fields<ContainItemCondition>& fields);

public:
    ContainItemCondition() = default;
    ContainItemCondition(IItemsContainer& container, int32_t itemId, int amount)
        : ValueCondition(amount), _container(&container), _itemId(itemId) {}

protected:
    int ReadValue() const override { return _container->GetItemAmount(_itemId); }
    void Listen() override;

private:
    void Construct(IItemsContainer* inventories);

    Ref<IItemsContainer> _container;
    UIDRef<ItemsConfig> _itemId;
};

}  // namespace game
