#include "engine/base/register.h"

#define REGISTER_FAMILY REGISTER
#include "game/core/conditions/condition_attributes.h"

namespace game {
REGISTER(ConditionAttribute)
}
