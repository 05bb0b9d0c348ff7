#pragma once
// Conditions that entries hold, in their StaticsTag group.
#include "game/core/attributes/attribute.h"
#include "game/core/conditions/condition.h"

namespace game {

// What unlocks an item.
class ConditionAttribute : public AbstractValueAttribute<ConditionAttribute, std::shared_ptr<Condition>> {
    REFLECTED(ConditionAttribute, Attribute)
};

ATTRIBUTE(ActivateConditionAttribute, ConditionAttribute)  // what begins a quest
ATTRIBUTE(CompleteConditionAttribute, ConditionAttribute)  // what ends it

}  // namespace game
