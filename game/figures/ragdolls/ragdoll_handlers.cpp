#include "game/figures/ragdolls/ragdoll_handlers.h"

#include "engine/base/register.h"
#include "game/combat/attack.h"
#include "game/combat/combat_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/figures/ragdolls/dismemberment_controller.h"
#include "game/figures/ragdolls/ragdoll_controller.h"

namespace game {
REGISTER(RagdollHitHandler)
REGISTER(RagdollDeathHandler)

static vec3 GetPushDirection(const IAttributable& unit) {
    const auto own = unit.GetValue<ParametersTag, AttackerAttribute>();
    const auto attacker = GetLastAttacker(unit);
    return attacker ? own->CenterPosition() - attacker->CenterPosition() : -own->GetTransform().GetForward();
}

void RagdollHitHandler::Describe(Fields<RagdollHitHandler>& fields) {
    FIELDS(_transform, _ragdollController, _knockbackForce);
}

void RagdollHitHandler::OnEnable() {
    AttributeHandler::OnEnable();
    const auto& lastAttack = _attributable->GetOrAddAttribute<VariablesTag, LastAttackAttribute>();
    WhileEnabled(lastAttack.OnValueChanged.Subscribe([this](const auto& attack) { HandleAttack(attack.get()); }));
}

void RagdollHitHandler::HandleAttack(const AttackData* attack) {
    constexpr float Radius = 0;
    if (!attack || attack->GetValue<DynamicsTag, DamageAttribute>() <= 0) return;
    if (_attributable->ContainAttribute<EffectsTag, DeathAttribute>()) return;
    _ragdollController->Hit(_transform->GetPosition(), GetPushDirection(*_attributable), _knockbackForce, Radius)
        .Forget();
}

void RagdollDeathHandler::Describe(Fields<RagdollDeathHandler>& fields) {
    FIELDS(_transform, _ragdollController, _dismembermentController, _knockbackForce);
}

void RagdollDeathHandler::Kill() {
    constexpr float Radius = 1;  // metres
    _ragdollController->Kill(_transform->GetPosition(), GetPushDirection(*_attributable), _knockbackForce, Radius);
    if (_dismembermentController) _dismembermentController->Execute();
}

}  // namespace game
