/*
 * Keeps a list of skills, in which one may occur twice, and reports each change by two events:
 * OnChanged with the attribute, then one with the item. Both come after the list has changed.
 */
#include "game/combat/active_skills_attribute.h"

#include <algorithm>

#include "engine/base/register.h"

namespace game {
REGISTER(ActiveSkillsAttribute)

void ActiveSkillsAttribute::Describe(Fields<ActiveSkillsAttribute>& fields) {
    fields("_value", &ActiveSkillsAttribute::_value);
}

void ActiveSkillsAttribute::AddValue(const UIDRef<ItemsConfig>& skill) {
    _value.push_back(skill);
    OnChanged.Raise(*this);
    OnValueAdded.Raise(skill);
}

void ActiveSkillsAttribute::RemoveValue(const UIDRef<ItemsConfig>& skill) {
    const auto found = std::ranges::find(_value, skill);
    if (found == _value.end()) return;
    // Erasing invalidates the iterator, so the id for the event is read first.
    const int32_t id = *found;
    _value.erase(found);
    OnChanged.Raise(*this);
    OnValueRemoved.Raise(id);
}

// Goes through RemoveValue and AddValue so that listeners hear of each skill. Copying from itself
// must return early, or the emptying loop would lose the list.
void ActiveSkillsAttribute::SetInstance(const Attribute& other) {
    const auto* same = Cast<ActiveSkillsAttribute>(&other);
    if (!same || same == this) return;
    while (!_value.empty()) RemoveValue(UIDRef<ItemsConfig>(_value.front()));
    for (const UIDRef<ItemsConfig>& skill : same->_value) AddValue(skill);
}

}  // namespace game
