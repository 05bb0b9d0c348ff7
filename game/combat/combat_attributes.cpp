/*
 * Registers the header's attributes; REGISTER_FAMILY must be defined before the include.
 */
#include "engine/base/register.h"

#define REGISTER_FAMILY REGISTER
#include "game/combat/combat_attributes.h"
