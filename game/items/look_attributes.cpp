#include "engine/base/register.h"

#define REGISTER_FAMILY REGISTER
#include "game/items/look_attributes.h"
