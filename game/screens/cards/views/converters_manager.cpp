/*
 * Finds a converter for a pair of source and target classes and lets it turn the data into a stack
 * or a definition. ConvertersManager picks the converter by the object's runtime class and keeps
 * the choice in a cache. Both item converters return data that already has the wanted class, and
 * otherwise use FindStack to reduce attributables, rewards and prices to an id and an amount.
 */
#include "game/screens/cards/views/converters_manager.h"

#include <optional>

#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "game/core/attributes/tags.h"
#include "game/core/ids/uid_attribute.h"
#include "game/items/item_attributes.h"
#include "game/items/items_manager.h"
#include "game/items/prices/price.h"
#include "game/progression/cases/cases_manager.h"

namespace game {
REGISTER(IConverter)
REGISTER(ConvertersManager)
REGISTER(ItemConverter)
REGISTER(StaticDataConverter)

DataRef ConvertersManager::Convert(const DataRef& data, const Type& target) const {
    const auto* object = data.As<Object>();
    // Data that holds no object is looked up as a plain Object, so a converter that accepts Object
    // still gets it and can return none.
    const Type& source = object ? object->GetType() : Object::type;
    if (IConverter* converter = GetConvertor(source, target)) return converter->Convert(data);
    Log::Error(Format("Covertor of source {0} to target {1} does not exist!", source.name, target.name));
    return nullptr;
}

// The first pass wants both classes to match exactly, the second accepts base classes. An
// ItemReward asked for as ItemData finds no exact match among the item converters, whose source is
// Object, but the second pass accepts StaticDataConverter. Within a pass the earlier converter
// wins. A failed search isn't cached, so it is repeated and logged on each request.
IConverter* ConvertersManager::GetConvertor(const Type& source, const Type& target) const {
    const std::pair key(&source, &target);
    if (const auto cached = _convertersCache.find(key); cached != _convertersCache.end()) return cached->second;
    for (IConverter* converter : _converters)
        if (&converter->SourceType() == &source && &converter->TargetType() == &target)
            return _convertersCache[key] = converter;
    for (IConverter* converter : _converters)
        if (source.IsA(converter->SourceType()) && target.IsA(converter->TargetType()))
            return _convertersCache[key] = converter;
    return nullptr;
}

namespace {

struct Stack {
    int32_t id, amount;
};

// What the data says of itself; none when it doesn't stand for an item.
std::optional<Stack> FindStack(const DataRef& data) {
    // Attributable data gives a stack even if it lacks the attributes: a missing id or amount
    // becomes 0. The other classes carry both numbers themselves. For a CaseReward the id is that
    // of a case.
    if (const auto* store = data.As<IAttributable>()) {
        const auto* id = store->GetAttribute<StaticsTag, UIDAttribute>();
        const auto* amount = store->GetAttribute<DynamicsTag, AmountAttribute>();
        return Stack{id ? id->Value().Id() : 0, amount ? amount->Value() : 0};
    }
    if (const auto* reward = data.As<ItemReward>()) return Stack{reward->ItemId(), reward->Amount()};
    if (const auto* price = data.As<ItemPrice>()) return Stack{price->ItemId(), price->Amount()};
    if (const auto* reward = data.As<CaseReward>()) return Stack{reward->CaseId(), reward->Amount()};
    return std::nullopt;
}

}  // namespace

DataRef ItemConverter::Convert(const DataRef& data) {
    if (data.As<Item>()) return data;
    const auto stack = FindStack(data);
    if (!stack) return nullptr;
    // The attribute is used without a check, so a newly made Item must already have a
    // UIDAttribute. Both id and amount are overwritten, so nothing of the previous conversion
    // remains.
    _item->GetAttribute<StaticsTag, UIDAttribute>()->SetValue(stack->id);
    _item->SetAmount(stack->amount);
    return _item;
}

const Type& StaticDataConverter::TargetType() const { return ItemData::type; }

DataRef StaticDataConverter::Convert(const DataRef& data) {
    if (data.As<ItemData>()) return data;
    const auto stack = FindStack(data);
    if (!stack) return nullptr;
    // A case reward's id belongs to the cases, so it must not reach the items manager. The amount
    // in the stack plays no part in finding a definition.
    if (data.As<CaseReward>()) return _casesManager->GetCaseData(stack->id);
    return _itemsManager->GetItemData(stack->id);
}

}  // namespace game
