/*
 * Keeps attributes in groups by tag and raises events when they come and go. A group is created by
 * the first attribute added under its tag. Where IsSingle holds, adding a second attribute of a
 * type updates the present one; others pile up side by side. Types are compared by address
 * throughout.
 */
#include "game/core/attributable.h"

#include <algorithm>

#include "engine/base/register.h"

namespace game {
REGISTER(Attributable)
REGISTER(AttributableContainer)

void AttributeGroup::Describe(Fields<AttributeGroup>& fields) {
    fields("Key", &AttributeGroup::tag)("Value", &AttributeGroup::attributes);
}

void Attributable::Describe(Fields<Attributable>& fields) { fields("_attributes", &Attributable::_attributes); }

Attribute* IAttributable::GetAttribute(const Type& tag, const Type& exactClass) const {
    if (const AttributeGroup* group = FindGroup(tag))
        for (const auto& attribute : group->attributes)
            if (&attribute->GetClass() == &exactClass) return attribute.get();
    return nullptr;
}

// Go on with the returned attribute: when a single one is present already, the passed one isn't
// stored and OnAttributeAdded isn't raised.
std::shared_ptr<Attribute> IAttributable::AddAttribute(const Type& tag, std::shared_ptr<Attribute> attribute) {
    AttributeGroup* group = FindGroup(tag);
    if (!group) group = &_attributes.emplace_back(AttributeGroup{&tag, {}});
    if (attribute->IsSingle())
        for (const std::shared_ptr<Attribute>& present : group->attributes)
            if (&present->GetType() == &attribute->GetType()) {
                // A pointer of its own, since the loop variable refers into the group and would
                // dangle if SetInstance led to a change there.
                const std::shared_ptr<Attribute> kept = present;
                kept->SetInstance(*attribute);
                return kept;
            }
    group->attributes.push_back(attribute);
    OnAttributeAdded.Raise(tag, *attribute);
    return attribute;
}

void IAttributable::RemoveAttribute(const Type& tag, Attribute& attribute) {
    AttributeGroup* group = FindGroup(tag);
    if (!group) return;
    auto& entries = group->attributes;
    const auto ofClass = [&](const auto& entry) { return &entry->GetType() == &attribute.GetType(); };
    auto found = std::ranges::find_if(entries, [&](auto& entry) { return ofClass(entry) && entry->Equals(attribute); });
    const bool isEqual = found != entries.end();
    // Without an equal entry, the first of the type goes instead: from 5 and 8, removing 8 takes
    // the 8, but removing 3 takes the 5.
    if (!isEqual) found = std::ranges::find_if(entries, ofClass);
    if (found == entries.end()) return;

    // Keeps the attribute alive until the listeners have seen it, as the group may have held the
    // last reference.
    const std::shared_ptr<Attribute> removed = std::move(*found);
    entries.erase(found);
    OnAttributeRemoved.Raise(tag, isEqual ? attribute : *removed);
}

bool IAttributable::ReplaceAttribute(Attribute& current, std::shared_ptr<Attribute> replacement) {
    if (&current.GetType() != &replacement->GetType()) return false;
    // An entry of the same type is preferred in all groups; only the second pass takes one of
    // another type that calls itself equal.
    for (const bool exactClass : {true, false})
        for (AttributeGroup& group : _attributes)
            for (std::shared_ptr<Attribute>& entry : group.attributes) {
                if (exactClass && &entry->GetType() != &current.GetType()) continue;
                if (!entry->Equals(current)) continue;
                const Type& tag = *group.tag;
                // The replacement takes over the same position, and the old attribute lives on
                // until both events are over.
                const std::shared_ptr<Attribute> replaced = std::exchange(entry, replacement);
                OnAttributeRemoved.Raise(tag, current);
                OnAttributeAdded.Raise(tag, *replacement);
                // Leaves at once: listeners may have changed the groups that these loops walk
                // through.
                return true;
            }
    return false;
}

void IAttributable::CopyAttributes(const IAttributable& from, std::initializer_list<const Type*> exceptTags) {
    for (const AttributeGroup& group : from._attributes) {
        if (std::ranges::find(exceptTags, group.tag) != exceptTags.end()) continue;
        for (const std::shared_ptr<Attribute>& attribute : group.attributes) {
            // Attributes that aren't single are added on each copy, so copying the same source
            // twice leaves two of them.
            Attribute* present = attribute->IsSingle() ? GetAttribute(*group.tag, attribute->GetType()) : nullptr;
            if (present)
                present->SetInstance(*attribute);
            else
                AddAttribute(*group.tag, attribute->CopyInstance());
        }
    }
}

}  // namespace game
