/*
 * Copies the sprite of one icon to another and tells the listeners.
 */
#include "engine/base/register.h"

// Defined before the include, so the header is read with it.
#define REGISTER_FAMILY REGISTER
#include "game/items/sprite_attributes.h"

namespace game {
REGISTER(IconAttribute)

void IconAttribute::SetInstance(const Attribute& other) {
    if (!Equals(other)) return;
    SetValue(static_cast<const IconAttribute&>(other).Value());
    OnChanged.Raise(*this);
}

}  // namespace game
