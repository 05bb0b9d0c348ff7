#include "engine/base/register.h"

#define REGISTER_FAMILY REGISTER
#include "game/items/sprite_attributes.h"
