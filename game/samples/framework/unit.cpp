/*
 * A unit takes a combat target among its children as its AttackerAttribute when it is created.
 * While it is enabled, it watches the attributes that are added to it and raises OnDead when one
 * of them is the DeathAttribute effect. Immortality is just the presence of another effect.
 */
#include "game/samples/framework/unit.h"

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "game/combat/attack.h"
#include "game/combat/combat_attributes.h"
#include "game/figures/effects.h"
#include "game/services/scene_data/data_providers.h"

namespace game {

// The provider publishes a unit in the scene-object registry, usually as "Player".
class FrameworkUnitProvider : public DataProvider<Unit> {
    REFLECTED(FrameworkUnitProvider, DataProvider<Unit>)
};
REGISTER(FrameworkUnitProvider)

REGISTER(Unit)

void Unit::OnCreate() {
    auto& attacker = GetOrAddAttribute<ParametersTag, AttackerAttribute>();
    // A value that is already set is kept. The search also covers inactive children.
    if (!attacker.Value()) attacker.SetValue(GetObject().GetComponentInChildren<ICombatTarget>(Inactive::Include));
}

void Unit::OnEnable() {
    WhileEnabled(OnAttributeAdded.Subscribe([this](const Type& tag, Attribute& attribute) {
        if (IsEffect<DeathAttribute>(tag, attribute)) OnDead.Raise(*this);
    }));
}

void Unit::ToggleImmortal(bool isImmortal) {
    if (isImmortal)
        AddAttribute<EffectsTag, ImmortalEffectAttribute>();
    else
        RemoveAttribute<EffectsTag, ImmortalEffectAttribute>();
}

}  // namespace game
