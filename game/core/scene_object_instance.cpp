/*
 * Registers the scene object types that are handed out and taken back, and copies a config entry's
 * attributes to a spawned object, leaving out two tags.
 */
#include "game/core/scene_object_instance.h"

#include "engine/base/register.h"
#include "game/core/attributes/tags.h"

namespace game {
REGISTER(SceneObjectInstance)
REGISTER(AttributableSceneObjectInstance)

void AttributableSceneObjectInstance::Describe(Fields<AttributableSceneObjectInstance>& fields) {
    DescribeAttributes(fields);
}

void AttributableSceneObjectInstance::ApplyDataAttributes(const IAttributable& data) {
    CopyAttributes(data, {&StaticsTag::type, &DynamicsTag::type});
}

}  // namespace game
