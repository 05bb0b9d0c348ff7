#pragma once
// Conditions that entries hold, in their StaticsTag group.
#include "game/core/attributes/attribute.h"
#include "game/core/conditions/condition.h"

namespace game {

// What unlocks an item. A copy shares the condition.
class ConditionAttribute : public AbstractValueAttribute<ConditionAttribute, std::shared_ptr<Condition>> {
    REFLECTED(ConditionAttribute, Attribute)
public:
    // Only attributes that hold the very same condition are equal, so that a store can hold several of one class.
    bool Equals(const Attribute& other) const override;
};

// A condition of a quest. A copy gets a condition of its own.
class QuestConditionAttribute : public ConditionAttribute {
    REFLECTED(QuestConditionAttribute, ConditionAttribute)
public:
    std::shared_ptr<Attribute> CopyInstance() const override;
};

ATTRIBUTE(ActivateConditionAttribute, QuestConditionAttribute)  // what begins a quest
ATTRIBUTE(CompleteConditionAttribute, QuestConditionAttribute)  // what ends it

}  // namespace game
