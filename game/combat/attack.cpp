/*
 * Fits an attack's damage to the body part it hits and finds who dealt a unit's last attack.
 * HitBodyPart overwrites the damage that it reads, so it is meant to run once for an attack: a
 * second call would multiply the reduced amount again.
 */
#include "game/combat/attack.h"

#include <stdexcept>

#include "engine/base/register.h"
#include "game/combat/combat_attributes.h"
#include "game/core/attributes/tags.h"

namespace game {
REGISTER(AttackData)
REGISTER(DamageMultiplierAttribute)
REGISTER(StatusEffectsAttribute)
REGISTER(CombatTargetAttribute)
REGISTER(AttackerAttribute)
REGISTER(DamageSourceAttribute)
REGISTER(DamageReceiverAttribute)
REGISTER(LastAttackAttribute)

const HitParameters& AttackData::HitBodyPart(BodyPart part, float healthLeft) {
    const auto* table = GetAttribute<DynamicsTag, DamageMultiplierAttribute>();
    const HitParameters* hit = table ? table->Value().Find(part) : nullptr;
    if (!hit) throw std::logic_error("the attack has no parameters for this body part");
    auto& damage = *GetAttribute<DynamicsTag, DamageAttribute>();
    // Damage 25 with multiplier 1.5 is 37.5; with 30 health left the hit does 30.
    const int amount = std::min(ToInteger(damage.Value() * hit->DamageMultiplier), ToInteger(healthLeft));
    damage.SetMaxValue(static_cast<float>(amount));
    damage.SetValue(static_cast<float>(amount));
    return *hit;
}

void HitParameters::Describe(Fields<HitParameters>& fields) { FIELDS(ImpactForce, DamageMultiplier); }

void StatusEffectParameters::Describe(Fields<StatusEffectParameters>& fields) { FIELDS(StatusEffectId, Level); }

// The attacks that BasicStatusEffect makes carry no attacker, so damage over time is one case
// without a known one.
Ref<ICombatTarget> GetLastAttacker(const IAttributable& unit) {
    const auto attack = unit.GetValue<VariablesTag, LastAttackAttribute>();
    return attack ? attack->GetValue<DynamicsTag, AttackerAttribute>() : nullptr;
}

}  // namespace game
