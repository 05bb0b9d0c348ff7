/*
 * Registers the attributes through which items change the figures that wear them.
 */
#include "engine/base/register.h"

#define REGISTER_FAMILY REGISTER
#include "game/core/scene_object_instance.h"
#include "game/items/look_attributes.h"

namespace game {
REGISTER(MeshGroupIdsAttribute)
REGISTER(OverrideMeshGroupIdsAttribute)
REGISTER(PhysicsGarmentAttribute)
}  // namespace game
