#include "game/progression/gameplay_events/item_event_controller.h"

#include <stdexcept>

#include "engine/scene/container.h"
#include "game/core/attributes/tags.h"
#include "game/core/conditions/condition_attributes.h"

namespace game {

ItemEventController::ItemEventController(ItemData& itemData, Container& objectResolver) : _item(&itemData) {
    const auto* attribute = itemData.GetAttribute<StaticsTag, ConditionAttribute>();
    if (!attribute || !attribute->Value())
        throw std::runtime_error("The item " + itemData.Id().ToString() + " has no unlock condition");

    _condition = attribute->Value();
    objectResolver.Inject(*_condition);
    _condition->Reset();
    _condition->Initialize();
    // Banners show what comes from now on, and not again what an earlier run of the game has shown.
    if (auto* progress = Cast<ValueCondition>(_condition.get())) progress->SavePrevious();
    _onChanged = _condition->OnChanged.Subscribe([this] { Condition.Raise(_item); });
}

void ItemEventController::Reconsider() { _condition->Reconsider(); }

}  // namespace game
