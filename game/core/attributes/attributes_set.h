#pragma once
// Attributes that depend on a level. An entry whose prices or rewards change with its level carries one set per level.
//
//     const PriceAttribute* price = sets->GetIndexValue<PriceAttribute>(level - 1);
#include <vector>

#include "game/core/attributes/attribute.h"

namespace game {

// It holds no two attributes that are equal.
class AttributesSet : public Object {
    REFLECTED(AttributesSet, Object)
    static void Describe(Fields<AttributesSet>& fields);

public:
    const std::vector<std::shared_ptr<Attribute>>& Attributes() const { return _attributes; }
    // False when it holds an equal one.
    bool Add(std::shared_ptr<Attribute> attribute);

    // The first that is a T, or none.
    template <class T>
    T* GetAttribute() const {
        for (const auto& attribute : _attributes)
            if (T* found = Cast<T>(attribute.get())) return found;
        return nullptr;
    }

private:
    void AfterRead();

    std::vector<std::shared_ptr<Attribute>> _attributes;
};

class AttributesSetAttribute : public Attribute {
    REFLECTED(AttributesSetAttribute, Attribute)
    static void Describe(Fields<AttributesSetAttribute>& fields);

public:
    int Count() const { return static_cast<int>(_sets.size()); }
    void Add(std::shared_ptr<AttributesSet> set) { _sets.push_back(std::move(set)); }

    // These return null for an index without a set.
    const AttributesSet* GetIndexSet(int index) const {
        return index >= 0 && index < Count() ? _sets[index].get() : nullptr;
    }
    template <class T>
    T* GetIndexValue(int index) const {
        const AttributesSet* set = GetIndexSet(index);
        return set ? set->GetAttribute<T>() : nullptr;
    }
    template <class T>
    T* GetLastValue() const {
        return GetIndexValue<T>(Count() - 1);
    }

    // Shares the other's sets.
    void SetInstance(const Attribute& other) override;

private:
    std::vector<std::shared_ptr<AttributesSet>> _sets;
};

}  // namespace game
