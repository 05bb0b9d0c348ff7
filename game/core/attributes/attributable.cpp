/*
 * Stores attributes in groups by tag and raises events when they come and go. Additions, whether
 * of one attribute, a group or a copy, end in AddAttribute, unless a copy finds its type present
 * and updates it directly. An addition never puts a second attribute of a type beside the first,
 * whatever the type. Replacing is reported as a removal followed by an addition.
 */
#include "game/core/attributes/attributable.h"

#include <algorithm>

#include "engine/base/register.h"

namespace game {
REGISTER(Attributable)
REGISTER(AttributableContainer)
REGISTER(AttributableData)

void Attributable::Describe(Fields<Attributable>& fields) { DescribeAttributes(fields); }

Attribute* IAttributable::GetAttribute(const Type& tag, const Type& exactClass) const {
    if (const AttributeGroup* group = _attributes.Find(&tag))
        for (const auto& attribute : *group)
            if (&attribute->GetClass() == &exactClass) return attribute.get();
    return nullptr;
}

// Go on with the returned attribute. If the type is present under the tag, that object stays and
// is updated, the passed one isn't stored, and no event is raised here.
std::shared_ptr<Attribute> IAttributable::AddAttribute(const Type& tag, std::shared_ptr<Attribute> attribute) {
    AttributeGroup& group = _attributes[&tag];
    for (const std::shared_ptr<Attribute>& present : group)
        if (&present->GetType() == &attribute->GetType()) {
            // Holds the attribute while SetInstance runs, in case that leads to a change of the
            // group that the loop variable refers into.
            const std::shared_ptr<Attribute> kept = present;
            kept->SetInstance(*attribute);
            return kept;
        }
    // Stored before the event, so listeners already find it under the tag.
    group.push_back(attribute);
    OnAttributeAdded.Raise(tag, *attribute);
    return attribute;
}

void IAttributable::RemoveAttribute(const Type& tag, Attribute& attribute) {
    AttributeGroup* group = _attributes.Find(&tag);
    if (!group) return;
    AttributeGroup& entries = *group;
    const auto ofClass = [&](const auto& entry) { return &entry->GetType() == &attribute.GetType(); };
    auto found = std::ranges::find_if(entries, [&](auto& entry) { return ofClass(entry) && entry->Equals(attribute); });
    const bool isEqual = found != entries.end();
    // The value needn't match: if the group holds a 5 and a 3 of that type is to be removed, the 5
    // goes.
    if (!isEqual) found = std::ranges::find_if(entries, ofClass);
    if (found == entries.end()) return;

    const std::shared_ptr<Attribute> removed = std::move(*found);
    entries.erase(found);
    // Listeners get the caller's attribute when an equal one was found, otherwise the one that
    // really left.
    OnAttributeRemoved.Raise(tag, isEqual ? attribute : *removed);
}

bool IAttributable::ContainAttributes(const Type& tag, const AttributeGroup& samples) const {
    // Types alone count, not values, and an empty group of samples is contained in every store.
    return std::ranges::all_of(samples, [&](const auto& sample) { return ContainAttribute(tag, sample->GetType()); });
}

void IAttributable::AddAttributes(const Type& tag, const AttributeGroup& attributes) {
    // Hands over the attributes themselves, not copies: a newly stored one is shared with the
    // passed group, and later changes show in both.
    for (const auto& attribute : attributes) AddAttribute(tag, attribute);
}

void IAttributable::RemoveAttributes(const Type& tag, const AttributeGroup& attributes) {
    // The passed group must not be the stored one, because erasing from it would upset this loop.
    for (const auto& attribute : attributes) RemoveAttribute(tag, *attribute);
}

bool IAttributable::ReplaceAttribute(Attribute& current, std::shared_ptr<Attribute> replacement) {
    if (!replacement || &current.GetType() != &replacement->GetType()) return false;
    // The first pass looks through all groups for an equal entry of the same type; the second
    // accepts any entry that calls itself equal.
    for (const bool exactClass : {true, false})
        for (auto& [tag, group] : _attributes)
            for (std::shared_ptr<Attribute>& entry : group) {
                if (exactClass && &entry->GetType() != &current.GetType()) continue;
                if (!entry->Equals(current)) continue;
                const Type& groupTag = *tag;
                // Swapped in place, so the order of the group stays, and the old attribute is kept
                // alive during the events.
                const std::shared_ptr<Attribute> replaced = std::exchange(entry, replacement);
                OnAttributeRemoved.Raise(groupTag, current);
                OnAttributeAdded.Raise(groupTag, *replacement);
                // No further step of the loops after the events, as listeners may have added or
                // removed entries.
                return true;
            }
    return false;
}

void IAttributable::CopyAttributes(const IAttributable& from, std::initializer_list<const Type*> exceptTags) {
    for (const auto& [tag, group] : from._attributes) {
        if (std::ranges::find(exceptTags, tag) != exceptTags.end()) continue;
        for (const std::shared_ptr<Attribute>& attribute : group) {
            // A present attribute stays the same object, so pointers to it remain good. Others are
            // added as copies, which keeps the two stores independent.
            if (Attribute* present = GetAttribute(*tag, attribute->GetType()))
                present->SetInstance(*attribute);
            else
                AddAttribute(*tag, attribute->CopyInstance());
        }
    }
}

}  // namespace game
