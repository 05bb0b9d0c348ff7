/*
 * Registers the id attribute with its one field and lets it take over the id of another.
 */
#include "game/core/ids/uid_attribute.h"

#include "engine/base/register.h"

namespace game {
REGISTER(UIDAttribute)

void UIDAttribute::Describe(Fields<UIDAttribute>& fields) { fields("dataId", &UIDAttribute::_dataId); }

void UIDAttribute::SetInstance(const Attribute& other) {
    const auto* same = Cast<UIDAttribute>(&other);
    // An attribute of another class changes nothing and raises no event.
    if (!same) return;
    _dataId = same->_dataId;
    OnChanged.Raise(other);
}

}  // namespace game
