#pragma once
// Turns whatever stands for an item, such as a reward or a price, into what a view can show:
//
//     if (const auto* item = _converters->Convert<ItemData>(reward)) ShowIcon(*item);
//     view.Initialize(_converters->Convert(reward, Item::type));
//
// Each class that can be asked for has a converter. They are registered with the container.
#include <map>
#include <vector>

#include "engine/base/type.h"
#include "game/core/data_ref.h"
#include "game/items/item.h"

namespace game {

class CasesManager;
class ItemsManager;

class IConverter : public Object {
    REFLECTED(IConverter, Object)
public:
    virtual const Type& SourceType() const { return Object::type; }
    virtual const Type& TargetType() const = 0;
    // Returns none for data that doesn't stand for an item.
    virtual DataRef Convert(const DataRef& data) = 0;
};

class ConvertersManager : public Object {
    REFLECTED(ConvertersManager, Object)
public:
    // Returns none when that isn't possible. A class without a converter is logged.
    DataRef Convert(const DataRef& data, const Type& target) const;
    template <class T>
    T* Convert(const DataRef& data) const {
        return Convert(data, TypeOf<T>()).template As<T>();
    }

private:
    void Construct(Needs needs) { needs.IfThere(_converters); }
    // A converter of exactly these classes comes before one of their base classes.
    IConverter* GetConvertor(const Type& source, const Type& target) const;

    std::vector<IConverter*> _converters;
    mutable std::map<std::pair<const Type*, const Type*>, IConverter*> _convertersCache;
};

// Converts to a stack: an Item itself, or else one that all conversions share. The next conversion changes it.
class ItemConverter : public IConverter {
    REFLECTED(ItemConverter, IConverter)
public:
    const Type& TargetType() const override { return Item::type; }
    DataRef Convert(const DataRef& data) override;

private:
    const std::shared_ptr<Item> _item = Make<Item>();
};

// Converts to the definition. That of a case reward is the definition of the case.
class StaticDataConverter : public IConverter {
    REFLECTED(StaticDataConverter, IConverter)
public:
    const Type& TargetType() const override;
    DataRef Convert(const DataRef& data) override;

private:
    void Construct(Needs needs) { needs(_itemsManager, _casesManager); }

    const ItemsManager* _itemsManager = nullptr;
    const CasesManager* _casesManager = nullptr;
};

}  // namespace game
