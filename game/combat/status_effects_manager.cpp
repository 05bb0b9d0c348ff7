/*
 * Registers the status effect data, its config and the manager.
 */
#include "game/combat/status_effects_manager.h"

#include "engine/base/register.h"

namespace game {
REGISTER(StatusEffectData)
REGISTER(StatusEffectsConfig)
REGISTER(StatusEffectsManager)
}  // namespace game
