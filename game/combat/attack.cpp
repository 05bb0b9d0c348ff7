#include "game/combat/attack.h"

#include "engine/base/register.h"

namespace game {
REGISTER(AttackData)
REGISTER(DamageMultiplierAttribute)
REGISTER(StatusEffectsAttribute)
REGISTER(CombatTargetAttribute)
REGISTER(AttackerAttribute)
REGISTER(DamageSourceAttribute)
REGISTER(DamageReceiverAttribute)
REGISTER(LastAttackAttribute)

void HitParameters::Describe(Fields<HitParameters>& fields) {
    fields("ImpactForce", &HitParameters::ImpactForce)("DamageMultiplier", &HitParameters::DamageMultiplier);
}

void StatusEffectParameters::Describe(Fields<StatusEffectParameters>& fields) {
    fields("StatusEffectId", &StatusEffectParameters::StatusEffectId)("Level", &StatusEffectParameters::Level);
}

}  // namespace game
