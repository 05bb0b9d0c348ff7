/*
 * Carries out what follows a death or a healing. A killed unit has its parts switched off and may
 * be released after a delay, which Resurrect calls off; _isReleaseDue and _resurrection tie these
 * steps together. A killed prop is pushed away from the origin of the last attack and its instance
 * is released. Healing shows an effect that follows a pivot for a few seconds.
 */
#include "game/samples/framework/death_handlers.h"

#include "engine/animation/animator.h"
#include "engine/base/clock.h"
#include "engine/base/register.h"
#include "engine/physics/collider.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/waits.h"
#include "game/combat/attack.h"
#include "game/combat/combat_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/figures/effects.h"
#include "game/samples/framework/destroyable.h"
#include "game/samples/framework/unit.h"
#include "game/services/assets/assets_manager.h"

namespace game {
REGISTER(DeathAttributeHandler)
REGISTER(DeathVFXHandler)
REGISTER(DestroyableDeathHandler)
REGISTER(HealingAttributeHandler)

// ---- DeathAttributeHandler

void DeathAttributeHandler::Describe(Fields<DeathAttributeHandler>& fields) {
    FIELDS(_animator, _deathReactionParam, _releaseOnDeath, _releaseTime, _abstractHandlers, _objectsToDisable);
    FIELDS(_colliders);
}

void DeathAttributeHandler::OnDisable() {
    // The flag is saved first because Resurrect clears it and cancels the delayed release. A
    // release that was still due is made up for at the end, when the unit's parts are on again.
    const bool isReleaseDue = _isReleaseDue;
    Revive();
    Resurrect();
    if (isReleaseDue) ReleaseUnit();
}

// Earlier states aren't remembered: switching on also enables a collider that was off before the
// death.
void DeathAttributeHandler::SetParts(bool areOn) {
    for (const auto& object : _objectsToDisable) object->SetActive(areOn);
    for (const auto& handler : _abstractHandlers) areOn ? handler->Activate() : handler->Deactivate();
    for (const auto& collider : _colliders) collider->SetEnabled(areOn);
}

void DeathAttributeHandler::Kill() {
    SetParts(false);
    if (_animator) _animator->SetTrigger(_deathReactionParam);
    if (!_releaseOnDeath) return;
    // A cancelled source stays cancelled, so each death needs a new one for its delay.
    _resurrection = CancelSource();
    ReleaseLater(_resurrection.GetToken()).Forget();
}

Task<> DeathAttributeHandler::ReleaseLater(CancelToken untilResurrected) {
    _isReleaseDue = true;
    if (_releaseTime > 0) co_await Seconds(_releaseTime, untilResurrected);
    // The flag is cleared before the release, so that an OnDisable caused by it doesn't release
    // the unit a second time.
    _isReleaseDue = false;
    ReleaseUnit();
}

void DeathAttributeHandler::ReleaseUnit() {
    if (auto* unit = Cast<Unit>(_attributable.GetObject())) unit->Release();
}

void DeathAttributeHandler::Resurrect() {
    // ReleaseLater clears the flag only once its wait is over, so a release called off in between
    // is cleared here.
    _isReleaseDue = false;
    _resurrection.Cancel();
    SetParts(true);
    if (!_animator) return;
    _animator->Restart();
    _animator->Advance(0);
}

// ---- DeathVFXHandler

void DeathVFXHandler::Describe(Fields<DeathVFXHandler>& fields) { FIELDS(_spawnPoint, _vfxContracts); }

Task<> DeathVFXHandler::SpawnVFX() {
    const Ref<VFXInstance> effect = co_await SpawnAny(*_assetsManager, _vfxContracts);
    // The spawn point is read after the wait, so the effect appears where the point is by then.
    effect->GetTransform().SetPositionAndRotation(_spawnPoint->GetPosition(), _spawnPoint->GetRotation());
}

// ---- DestroyableDeathHandler

void DestroyableDeathHandler::Describe(Fields<DestroyableDeathHandler>& fields) {
    FIELDS(_transform, _destroyable, _forceStrength);
}

// The damage source comes first, and the attacker counts only if the attack names no source. A
// source that is no component leads to the fallback.
vec3 DestroyableDeathHandler::GetOrigin() const {
    if (const auto attack = _attributable->GetValue<VariablesTag, LastAttackAttribute>()) {
        if (const auto source = attack->GetValue<DynamicsTag, DamageSourceAttribute>()) {
            if (const auto* component = dynamic_cast<const Component*>(source->Source()))
                return component->GetTransform().GetPosition();
        } else if (const auto attacker = attack->GetValue<DynamicsTag, AttackerAttribute>()) {
            return attacker->GetTransform().GetPosition();
        }
    }
    // With the origin one step in front, the prop is pushed backwards: at (0, 0, 0) facing (0, 0,
    // 1), the direction becomes (0, 0, -1).
    return _transform->GetPosition() + _transform->GetForward();
}

void DestroyableDeathHandler::Kill() {
    const vec3 direction = Normalize(_transform->GetPosition() - GetOrigin());
    // The destroyable leaves its parent first, so that it doesn't go along with the instance
    // released below.
    _destroyable->GetObject().SetParent(nullptr);
    _destroyable->Destroy(direction * _forceStrength);
    if (auto* instance = Cast<SceneObjectInstance>(_attributable.GetObject())) instance->Release();
}

// ---- HealingAttributeHandler

void HealingAttributeHandler::Describe(Fields<HealingAttributeHandler>& fields) { FIELDS(_healVFX, _pivotTransform); }

void HealingAttributeHandler::OnEnable() {
    AttributeHandler::OnEnable();
    const auto& health = *RequireAttribute<CharacteristicsTag, HealthAttribute>(*_attributable);
    WhileEnabled(health.OnValueIncreased.Subscribe([this](float) { HandleHealTaking(UntilDisabled()).Forget(); }));
}

Task<> HealingAttributeHandler::HandleHealTaking(CancelToken untilDisabled) {
    constexpr float Duration = 3;  // seconds
    _assetsManager->EnqueueContract(_healVFX);
    _vfxInstance = co_await _assetsManager->GetAsset(_healVFX);
    // An effect that has ended by itself may soon be somebody else's.
    if (_vfxInstance)
        _onEffectReleased = _vfxInstance->OnReleased.Subscribe([this](IAssetInstance& released) {
            // The comparison keeps the release of an earlier effect from clearing a newer one.
            if (&released == _vfxInstance.Get()) _vfxInstance = nullptr;
        });
    // The delta is subtracted after the wait, so it is that of the new frame. At 60 frames a
    // second the effect follows for about 180 frames.
    for (float remaining = Duration; remaining > 0; remaining -= Clock::Current().GetDelta()) {
        if (untilDisabled.IsCancelled() || !_vfxInstance || !_pivotTransform) break;
        _vfxInstance->GetTransform().SetPosition(_pivotTransform->GetPosition());
        co_await NextFrame(untilDisabled);  // OnDisable hides the effect of a cancelled wait
    }
    HideEffect();
}

void HealingAttributeHandler::HideEffect() {
    // The member is emptied before the effect is hidden, so a repeated call finds nothing to do.
    if (const Ref<VFXInstance> effect = std::exchange(_vfxInstance, nullptr)) effect->GetObject().SetActive(false);
}

}  // namespace game
