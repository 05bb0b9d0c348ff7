/*
 * A stack is built purely out of attributes: the constructors put the id into StaticsTag and the
 * amount into DynamicsTag, and the accessors read and change them there.
 */
#include "game/items/item.h"

#include <limits>

#include "engine/base/register.h"
#include "game/core/attributes/tags.h"
#include "game/core/ids/uid_attribute.h"
#include "game/items/item_attributes.h"
#include "game/items/rewards/reward.h"

namespace game {
REGISTER(Item)
REGISTER(NewItemAttribute)

Item::Item(int32_t id, int32_t amount) {
    AddAttribute<StaticsTag, UIDAttribute>(id);
    AddAmount(amount);
}

Item::Item(const IAttributable* source, int32_t amount) {
    // A null source, which is what GetItemData returns for an unknown id, is handled like a source
    // without an id.
    if (const auto* id = source ? source->GetAttribute<StaticsTag, UIDAttribute>() : nullptr)
        AddAttribute<StaticsTag, UIDAttribute>(id->Value());
    AddAmount(amount);
}

void Item::AddAmount(int32_t amount) {
    using Limits = std::numeric_limits<int32_t>;
    // The bounds are the whole range of int32_t, so the attribute doesn't stop at zero. Whoever
    // takes units has to check first, as the containers do.
    AddAttribute<DynamicsTag, AmountAttribute>(amount, Limits::min(), Limits::max());
}

int32_t Item::Id() const {
    const auto* id = GetAttribute<StaticsTag, UIDAttribute>();
    return id ? id->Value().Id() : 0;
}

int32_t Item::Amount() const { return GetValue<DynamicsTag, AmountAttribute>(); }

void Item::SetAmount(int32_t amount) { SetValue<DynamicsTag, AmountAttribute>(amount); }

void Item::ChangeAmount(int32_t difference) {
    // Containers pass a negative difference to take units away. A stack that has lost its amount
    // attribute gets a new one here.
    GetOrAddAttribute<DynamicsTag, AmountAttribute>().IncreaseValue(difference);
}

void NewItemAttribute::SetInstance(const Attribute& other) {
    const auto* same = Cast<NewItemAttribute>(&other);
    if (!same) return;
    // Both attributes share one reward afterwards, as only the pointer is copied.
    _value = same->_value;
    OnChanged.Raise(*this);
}

}  // namespace game
