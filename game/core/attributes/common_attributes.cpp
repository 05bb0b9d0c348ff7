/*
 * Registers SelectedStatusAttribute, with REGISTER_FAMILY defined before the header is included.
 */
#include "engine/base/register.h"

#define REGISTER_FAMILY REGISTER
#include "game/core/attributes/common_attributes.h"

namespace game {
REGISTER(SelectedStatusAttribute)
}
