/*
 * Registers the condition attribute, with REGISTER_FAMILY defined before its header is read.
 */
#include "engine/base/register.h"

#define REGISTER_FAMILY REGISTER
#include "game/config/condition_attributes.h"

namespace game {
REGISTER(ConditionAttribute)
}
