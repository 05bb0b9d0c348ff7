/*
 * Registers item definitions, their config and the manager that looks them up.
 */
#include "game/items/items_manager.h"

#include "engine/base/register.h"

namespace game {
REGISTER(ItemData)
REGISTER(ItemsConfig)
REGISTER(ItemsManager)
}  // namespace game
