#pragma once
#include "engine/base/event.h"
#include "game/core/data_ref.h"
#include "game/items/items_config.h"

namespace game {

class Condition;

// The controller starts the unlock condition of one item afresh and reports each later change of it.
class ItemEventController {
public:
    // Throws when the item has no condition.
    ItemEventController(ItemData& itemData, Container& objectResolver);
    ItemEventController(const ItemEventController&) = delete;

    void Reconsider();

    // It is raised with the item when the condition makes progress, and also when it is met.
    Event<const DataRef&> Condition;

private:
    Ref<ItemData> _item;
    std::shared_ptr<game::Condition> _condition;
    Subscription _onChanged;
};

}  // namespace game
