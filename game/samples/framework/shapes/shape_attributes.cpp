/*
 * Includes the attribute header with REGISTER_FAMILY defined as REGISTER, to register its
 * attributes.
 */
#include "engine/base/register.h"
#include "game/names.h"

#define REGISTER_FAMILY REGISTER
#include "game/samples/framework/shapes/shape_attributes.h"
