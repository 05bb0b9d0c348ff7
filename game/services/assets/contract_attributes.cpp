/*
 * Registers the attribute types that carry a contract for what to spawn.
 */
#include "game/services/assets/contract_attributes.h"

#include "engine/base/register.h"

namespace game {
REGISTER(SceneObjectContractAttribute)
REGISTER(AttributableSceneObjectContractAttribute)
REGISTER(ObjectificationAttribute)
}  // namespace game
