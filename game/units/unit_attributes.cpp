/*
 * Registers the attribute that links a unit to its definition.
 */
#include "engine/base/register.h"

#define REGISTER_FAMILY REGISTER
#include "game/units/unit_attributes.h"

namespace game {
REGISTER(UnitAttribute)
}  // namespace game
