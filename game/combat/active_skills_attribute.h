#pragma once
#include <vector>

#include "game/core/attributes/attribute.h"
#include "game/core/ids/uid.h"

namespace game {

class ItemsConfig;

// The skills that a unit uses now, each an item, in its VariablesTag group.
class ActiveSkillsAttribute : public Attribute {
    REFLECTED(ActiveSkillsAttribute, Attribute)
    static void Describe(Fields<ActiveSkillsAttribute>& fields);

public:
    Event<int32_t> OnValueAdded;  // the item
    Event<int32_t> OnValueRemoved;

    const std::vector<UIDRef<ItemsConfig>>& Value() const { return _value; }
    void AddValue(const UIDRef<ItemsConfig>& skill);
    void RemoveValue(const UIDRef<ItemsConfig>& skill);  // the first one
    void SetInstance(const Attribute& other) override;

private:
    std::vector<UIDRef<ItemsConfig>> _value;
};

}  // namespace game
