/*
 * Watches the amount of one item in a container. Construct has to settle the container before
 * Listen subscribes to it.
 */
#include "game/items/inventories/contain_item_condition.h"

#include "engine/base/register.h"

namespace game {
REGISTER(ContainItemCondition)

void ContainItemCondition::Describe(Fields<ContainItemCondition>& fields) {
    fields("_itemId", &ContainItemCondition::_itemId);
    fields("_container", &ContainItemCondition::_container, Use::Authored);
}

void ContainItemCondition::Construct(IItemsContainer* inventories) {
    // A container that is already set wins over the player's inventories.
    if (!_container) _container = inventories;
}

void ContainItemCondition::Listen() {
    const auto check = [this](int32_t, int32_t itemId, int32_t, const PlacementInfo&) {
        // Changes of other items can't affect this amount.
        if (itemId == _itemId) Check();
    };
    Keep(_container->OnItemAdded.Subscribe(check));
    Keep(_container->OnItemRemoved.Subscribe(check));
}

}  // namespace game
