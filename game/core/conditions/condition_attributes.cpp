/*
 * Compares and copies the attributes that hold conditions.
 */
#include "engine/base/register.h"

#define REGISTER_FAMILY REGISTER
#include "game/core/conditions/condition_attributes.h"

namespace game {

REGISTER(ConditionAttribute)
bool ConditionAttribute::Equals(const Attribute& other) const {
    // The cast is valid only because the classes were found equal first.
    return &other.GetClass() == &GetClass() && static_cast<const ConditionAttribute&>(other).Value() == Value();
}

REGISTER(QuestConditionAttribute)
std::shared_ptr<Attribute> QuestConditionAttribute::CopyInstance() const {
    const auto copy = Cast<ConditionAttribute>(ConditionAttribute::CopyInstance());
    // The base copy shares the condition, so it gets its own here; otherwise both would share
    // progress.
    if (Value()) copy->SetValue(Value()->CopyInstance());
    return copy;
}

}  // namespace game
