/*
 * Keeps the status effects that a unit has caught running. Effect parameters found in a received
 * attack either refresh the running effect of the same id or bring a new one from the factory,
 * activated on the unit. Each update ticks the effects and gives the finished ones back. Construct
 * has to have set the factory before any of this.
 */
#include "game/combat/status_effects_controller.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/base/register.h"
#include "game/combat/combat_attributes.h"
#include "game/combat/damage.h"
#include "game/combat/status_effects_factory.h"
#include "game/core/attributes/tags.h"
#include "game/services/factories/factories_manager.h"

namespace game {
REGISTER(StatusEffectsController)

void StatusEffectsController::Describe(Fields<StatusEffectsController>& fields) { FIELDS(_damageReceiver); }

void StatusEffectsController::Construct(FactoriesManager& factories) {
    _factory = &factories.GetFactory<StatusEffectsFactory>();
}

void StatusEffectsController::OnEnable() {
    WhileEnabled(_damageReceiver->OnDamageReceived.Subscribe([this](const std::shared_ptr<AttackData>& attack) {
        if (const auto* effects = attack->GetAttribute<DynamicsTag, StatusEffectsAttribute>())
            for (const StatusEffectParameters& parameters : effects->Value())
                Inflict(_damageReceiver->Target()->Attributable(), parameters);
    }));
}

void StatusEffectsController::Inflict(IAttributable& target, const StatusEffectParameters& parameters) {
    // The id alone decides: the same effect at another level refreshes the running one, and the
    // new level isn't used.
    const auto running = std::ranges::find(_running, parameters.StatusEffectId.Id(), &Running::id);
    if (running != _running.end()) return running->effect->Refresh();
    std::shared_ptr<IStatusEffect> effect = _factory->GetStatusEffect(parameters);
    if (!effect) return;
    effect->Activate(target);
    _running.push_back({parameters.StatusEffectId.Id(), std::move(effect)});
}

void StatusEffectsController::OnUpdate() {
    if (_running.empty()) return;
    // Checked before the ticks, so a dead unit takes no more damage from its effects.
    if (_damageReceiver->Target()->Attributable().ContainAttribute<EffectsTag, DeathAttribute>()) return ReleaseAll();
    // By index: the damage of an effect may inflict others, or disable this component.
    for (size_t i = 0; i < _running.size(); ++i) {
        // A pointer of its own: a tick that inflicts an effect may reallocate the list, and one
        // that disables the component empties it.
        const std::shared_ptr<IStatusEffect> effect = _running[i].effect;
        effect->Tick(Clock::Current().GetDelta());
    }
    // Finished effects leave after the loop, so no index shifts while others are still ticking.
    std::erase_if(_running, [this](const Running& running) {
        if (!running.effect->IsFinished()) return false;
        _factory->ReleaseStatusEffect(running.effect);
        return true;
    });
}

void StatusEffectsController::OnDisable() { ReleaseAll(); }

void StatusEffectsController::ReleaseAll() {
    // The list is emptied before the first release, so a nested call finds nothing to release
    // twice.
    for (const Running& running : std::exchange(_running, {})) _factory->ReleaseStatusEffect(running.effect);
}

}  // namespace game
