/*
 * Turns the coming and going of a DeathAttribute among the unit's effects into calls of Kill and
 * Resurrect.
 */
#include "game/figures/death_handler.h"

#include "engine/base/register.h"
#include "game/combat/combat_attributes.h"
#include "game/figures/effects.h"

namespace game {
REGISTER(DeathHandler)

void DeathHandler::HandleAttributeAdding(const Type& tag, Attribute& attribute) {
    if (IsEffect<DeathAttribute>(tag, attribute)) Kill();
}
void DeathHandler::HandleAttributeRemoving(const Type& tag, Attribute& attribute) {
    // A removal while the handler is disabled doesn't resurrect; Kill has no such condition.
    if (IsActiveAndEnabled() && IsEffect<DeathAttribute>(tag, attribute)) Resurrect();
}
void DeathHandler::Revive() { _attributable->RemoveAttribute<EffectsTag, DeathAttribute>(); }

}  // namespace game
