/*
 * Keeps a set free of equal attributes, both when code adds one and after its list has been read,
 * and lets one attribute take over the sets of another by sharing them.
 */
#include "game/core/attributes/attributes_set.h"

#include <algorithm>

#include "engine/base/register.h"
#include "game/core/attributes/attributes_json.h"

namespace game {
REGISTER(AttributesSet)
REGISTER(AttributesSetAttribute)

void AttributesSet::Describe(Fields<AttributesSet>& fields) {
    fields("Attributes", &AttributesSet::_attributes, Use::Saved);
    fields("Attributes", &AttributesSet::_attributes, Use::Authored, &AuthoredAttributeGroup);
}

bool AttributesSet::Add(std::shared_ptr<Attribute> attribute) {
    const auto isEqual = [&](const auto& present) {
        return present->GetHashCode() == attribute->GetHashCode() && present->Equals(*attribute);
    };
    if (std::ranges::any_of(_attributes, isEqual)) return false;
    _attributes.push_back(std::move(attribute));
    return true;
}

// Passes the list that was read through Add again, so that the first of several equal attributes
// stays. Nulls are dropped before that, since Add dereferences what it compares.
void AttributesSet::AfterRead() {
    for (auto& attribute : std::exchange(_attributes, {}))
        if (attribute) Add(std::move(attribute));
}

void AttributesSetAttribute::Describe(Fields<AttributesSetAttribute>& fields) {
    fields("_sets", &AttributesSetAttribute::_sets);
}

void AttributesSetAttribute::SetInstance(const Attribute& other) {
    const auto* same = Cast<AttributesSetAttribute>(&other);
    if (!same || same == this) return;
    _sets = same->_sets;
    OnChanged.Raise(*this);
}

}  // namespace game
