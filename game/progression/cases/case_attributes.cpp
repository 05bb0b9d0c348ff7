/*
 * Includes the case attributes with REGISTER_FAMILY set to REGISTER, which must come first.
 */
#include "engine/base/register.h"

#define REGISTER_FAMILY REGISTER
#include "game/progression/cases/case_attributes.h"
