/*
 * While the component is enabled, it listens to the target attribute of each unit in its list and
 * passes a new target on through HandleTargetChanges.
 */
#include "game/samples/framework/state_machine/enemies_group.h"

#include "engine/base/register.h"
#include "game/combat/attack.h"
#include "game/figures/effects.h"
#include "game/samples/framework/unit.h"

namespace game {

REGISTER(EnemiesGroup)
void EnemiesGroup::Describe(Fields<EnemiesGroup>& fields) { FIELDS(_units); }

void EnemiesGroup::OnEnable() {
    for (const Ref<Unit>& unit : _units) {
        if (!unit) continue;
        const auto& aim = *RequireAttribute<VariablesTag, CombatTargetAttribute>(*unit);
        WhileEnabled(aim.OnValueChanged.Subscribe([this](const auto& target) { HandleTargetChanges(target); }));
    }
}

void EnemiesGroup::HandleTargetChanges(const Ref<ICombatTarget>& target) {
    // A lost target is not passed on. Units that already have a target are skipped below, which
    // also ends the chain of events that SetValue may raise.
    if (!target) return;
    for (const Ref<Unit>& unit : _units)
        if (unit && !unit->GetValue<VariablesTag, CombatTargetAttribute>())
            unit->SetValue<VariablesTag, CombatTargetAttribute>(target);
}

}  // namespace game
