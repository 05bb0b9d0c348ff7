/*
 * Registers the floor and wall material attributes, which add no code themselves.
 */
#include "game/items/customizations/surface_attributes.h"

#include "engine/base/register.h"
#include "engine/render/material.h"

namespace game {
REGISTER(FloorMaterialAttribute)
REGISTER(WallMaterialAttribute)
}  // namespace game
