/*
 * Takes a hit from the store that deals it to the health of the store that receives it. The
 * receiver first corrects the damage in the attack, then lowers the health, records the attack as
 * the target's last and raises OnDamageReceived at the end, so listeners find all of it in place.
 */
#include "game/combat/damage.h"

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "game/combat/combat_attributes.h"
#include "game/core/attributes/tags.h"

namespace game {
REGISTER(CombatTarget)
REGISTER(AbstractDamageProvider)
REGISTER(AutoDamageProvider)
REGISTER(SimpleDamageReceiver)

void CombatTarget::Describe(Fields<CombatTarget>& fields) { FIELDS(_attributable, _center, _radius, _priority); }

vec3 CombatTarget::CenterPosition() const { return (_center ? *_center : GetTransform()).GetPosition(); }

void AbstractDamageProvider::Describe(Fields<AbstractDamageProvider>& fields) { FIELDS(_source); }

void AutoDamageProvider::OnCreate() {
    // A source that is already set stays.
    if (!Source()) SetDamageSource(GetComponent<IAttributable>());
}

void SimpleDamageReceiver::Describe(Fields<SimpleDamageReceiver>& fields) { FIELDS(_target); }

void SimpleDamageReceiver::ReceiveDamage(std::shared_ptr<AttackData> attack) {
    IAttributable& target = _target->Attributable();
    DamageAttribute& damage = *attack->GetAttribute<DynamicsTag, DamageAttribute>();
    if (target.ContainAttribute<EffectsTag, ImmortalEffectAttribute>()) {
        damage.SetValue(0);
    } else {
        damage.SetValue(static_cast<float>(Round(damage.Value())));
        HealthAttribute& health = *target.GetAttribute<CharacteristicsTag, HealthAttribute>();
        // Health 10.5 and damage 10 would leave 0.5, so the hit is fatal. The maximum is then
        // subtracted to use up whatever is left, while the attack still reports 10.
        const bool isFatal = health.Value() - damage.Value() <= 1;
        health.DecreaseValue(isFatal ? health.MaxValue() : damage.Value());
    }
    // Immortal targets record the attack too, with damage 0.
    target.SetValue<VariablesTag, LastAttackAttribute>(attack);
    OnDamageReceived.Raise(attack);
}

}  // namespace game
