#pragma once
// An attribute store: attributes in groups, one group for each tag class. Items, config entries, spawned objects, hits
// and views are attribute stores, and nearly all code reads them like this:
//
//     const auto* amount = item.GetAttribute<DynamicsTag, AmountAttribute>();           // none when it has none
//     const float speed = unit.GetValue<CharacteristicsTag, MovementSpeedAttribute>();  // 0 when it has none
//     unit.SetValue<VariablesTag, EndPositionAttribute>(target);
//     unit.AddAttribute<EffectsTag, DeathAttribute>();
//     _died = unit.OnAttributeAdded.Subscribe([this](const Type& tag, Attribute& attribute) { ... });
//
// The template functions find the first attribute of the group that is a TAttr or derives from it. The functions that
// take a `Type` or a sample match the exact class only. Don't store the returned pointers; keep a Ref or a
// std::shared_ptr.
#include <initializer_list>
#include <vector>

#include "engine/base/map.h"
#include "game/core/attributes/attribute.h"
#include "game/core/attributes/attributes_json.h"

namespace game {

// By tag; the attributes of one tag in the order in which they were added.
using AttributeGroup = std::vector<std::shared_ptr<Attribute>>;
using AttributeGroups = Map<const Type*, AttributeGroup>;

template <class TAttr>
using ValueOf = std::remove_cvref_t<decltype(std::declval<const TAttr&>().Value())>;

class IAttributable {
public:
    IAttributable() = default;
    IAttributable(const IAttributable&) = delete;  // CopyAttributes says what is copied
    IAttributable& operator=(const IAttributable&) = delete;
    virtual ~IAttributable() = default;

    // Raised inside the operation, after the group has changed.
    Event<const Type&, Attribute&> OnAttributeAdded;    // (tag, attribute)
    Event<const Type&, Attribute&> OnAttributeRemoved;  // the attribute that the caller named

    // The groups are in the order in which their tags were first used. A group stays when its last attribute is
    // removed.
    const AttributeGroups& Attributes() const { return _attributes; }
    bool ContainTag(const Type& tag) const { return _attributes.Contains(&tag); }

    template <class TTag, class TAttr>
    TAttr* GetAttribute() const {
        return GetAttribute<TAttr>(TypeOf<TTag>());
    }
    template <class TAttr>
    TAttr* GetAttribute(const Type& tag) const;
    // Returns the attribute of exactly this class.
    Attribute* GetAttribute(const Type& tag, const Type& exactClass) const;

    // These return whether the attribute was found, and set `attribute` to it or to none.
    template <class TTag, class TAttr>
    bool TryGetAttribute(TAttr*& attribute) const {
        return (attribute = GetAttribute<TTag, TAttr>()) != nullptr;
    }
    bool TryGetAttribute(const Type& tag, const Type& exactClass, Attribute*& attribute) const {
        return (attribute = GetAttribute(tag, exactClass)) != nullptr;
    }

    template <class TTag, class TAttr = Attribute>
    std::vector<std::shared_ptr<TAttr>> GetAttributes() const {
        return GetAttributes<TAttr>(TypeOf<TTag>());
    }
    template <class TAttr = Attribute>
    std::vector<std::shared_ptr<TAttr>> GetAttributes(const Type& tag) const;

    template <class TTag, class TAttr>
    bool ContainAttribute() const {
        return GetAttribute<TTag, TAttr>();
    }
    bool ContainAttribute(const Type& tag, const Type& exactClass) const { return GetAttribute(tag, exactClass); }
    // Returns whether the group has an attribute of exactly the class of each sample.
    bool ContainAttributes(const Type& tag, const AttributeGroup& samples) const;

    // Keeps the attribute, unless the group has one of exactly its class: that one takes the values instead, and
    // nothing counts as added. Returns the one that is in the store.
    std::shared_ptr<Attribute> AddAttribute(const Type& tag, std::shared_ptr<Attribute> attribute);
    template <class TTag, class TAttr>
    std::shared_ptr<TAttr> AddAttribute(std::shared_ptr<TAttr> attribute) {
        return std::static_pointer_cast<TAttr>(AddAttribute(TypeOf<TTag>(), std::move(attribute)));
    }
    // Adds an attribute that is constructed from the arguments.
    template <class TTag, class TAttr, class... Arguments>
    std::shared_ptr<TAttr> AddAttribute(Arguments&&... arguments) {
        return AddAttribute<TTag>(Make<TAttr>(std::forward<Arguments>(arguments)...));
    }

    void AddAttributes(const Type& tag, const AttributeGroup& attributes);
    // Adds a default attribute, which resets one that is present, and returns the first TAttr of the group. The result is
    // none when a handler has removed the attribute at once.
    template <class TTag, class TAttr>
    TAttr* InsertAttribute() {
        AddAttribute<TTag, TAttr>();
        return GetAttribute<TTag, TAttr>();
    }

    // Returns the existing attribute, or adds a new one. Use it for values only, because a handler may carry out a
    // request and remove it at once.
    template <class TTag, class TAttr>
    TAttr& GetOrAddAttribute() {
        if (!ContainAttribute<TTag, TAttr>()) AddAttribute<TTag, TAttr>();
        return *GetAttribute<TTag, TAttr>();
    }

    template <class TTag, class TAttr>
    ValueOf<TAttr> GetValue(ValueOf<TAttr> otherwise = {}) const {
        const TAttr* attribute = GetAttribute<TTag, TAttr>();
        return attribute ? attribute->Value() : otherwise;
    }
    // Sets the value of the existing attribute, or of a new one.
    template <class TTag, class TAttr>
    void SetValue(ValueOf<TAttr> value) {
        GetOrAddAttribute<TTag, TAttr>().SetValue(std::move(value));
    }

    // Removes the first attribute that is a TAttr.
    template <class TTag, class TAttr>
    void RemoveAttribute() {
        if (TAttr* attribute = GetAttribute<TTag, TAttr>()) RemoveAttribute(TypeOf<TTag>(), *attribute);
    }
    // Removes the first attribute that is a TAttr, and hands it to the caller.
    template <class TTag, class TAttr>
    std::shared_ptr<TAttr> TakeAttribute() {
        const auto found = GetAttributes<TTag, TAttr>();
        if (found.empty()) return nullptr;
        RemoveAttribute(TypeOf<TTag>(), *found.front());
        return found.front();
    }
    // Removes the attribute that equals this one, or else one of exactly its class.
    void RemoveAttribute(const Type& tag, Attribute& attribute);
    // The list must not be one of the store's own groups.
    void RemoveAttributes(const Type& tag, const AttributeGroup& attributes);
    // Empties the group, and raises the event for each attribute.
    template <class TTag>
    void RemoveAttributesAlloc() {
        RemoveAttributes(TypeOf<TTag>(), GetAttributes<TTag>());
    }

    // Puts `replacement` in the place of the first attribute that equals `current`. False when their classes differ or
    // there is none.
    bool ReplaceAttribute(Attribute& current, std::shared_ptr<Attribute> replacement);

    // Copies the attributes of another store. Attributes that this store already has take the values, and the others
    // are added as copies.
    void CopyAttributes(const IAttributable& from, std::initializer_list<const Type*> exceptTags = {});

protected:
    // A derived class describes these as its fields. Both stand for the same groups, one in the form of saves and one
    // in the form of content.
    template <class TOwner>
    static void DescribeAttributes(Fields<TOwner>& fields) {
        fields("_attributes", &IAttributable::_attributes, Use::Saved, &SavedAttributes);
        for (const AuthoredTag& tag : GetAuthoredTags())
            fields(tag.name, &IAttributable::_attributes, Use::Authored, tag.converter);
    }

private:
    AttributeGroups _attributes;
};

// The store of records made at run time: items, offers, quests, status effects. Saved under "_attributes".
class Attributable : public Object, public IAttributable {
    REFLECTED(Attributable, Object, IAttributable)
    static void Describe(Fields<Attributable>& fields);
};

// A bag of attributes that nobody saves, like the data of one hit.
class AttributableContainer : public Attributable {
    REFLECTED(AttributableContainer, Attributable)
};

// The base of plain data records that have attributes.
class AttributableData : public Attributable {
    REFLECTED(AttributableData, Attributable)
};

template <class TAttr>
TAttr* IAttributable::GetAttribute(const Type& tag) const {
    if (const AttributeGroup* group = _attributes.Find(&tag))
        for (const auto& attribute : *group)
            if (attribute->GetClass().IsA(TypeOf<TAttr>())) return static_cast<TAttr*>(attribute.get());
    return nullptr;
}

template <class TAttr>
std::vector<std::shared_ptr<TAttr>> IAttributable::GetAttributes(const Type& tag) const {
    std::vector<std::shared_ptr<TAttr>> found;
    if (const AttributeGroup* group = _attributes.Find(&tag))
        for (const auto& attribute : *group)
            if (auto cast = Cast<TAttr>(attribute)) found.push_back(std::move(cast));
    return found;
}

}  // namespace game
