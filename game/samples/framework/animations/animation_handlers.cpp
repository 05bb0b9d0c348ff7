/*
 * Drives the animator in two ways. Lasting conditions, such as movement and having a target, are
 * read from the attributes in each update and written as damped floats. Requests arrive as effect
 * attributes in HandleAttributeAdding and become triggers. A shoot request is used up at once,
 * while an attack request stays until the animator's own event comes back through
 * HandleAnimatorEvent.
 */
#include "game/samples/framework/animations/animation_handlers.h"

#include "engine/animation/animator.h"
#include "engine/base/clock.h"
#include "engine/base/register.h"
#include "game/combat/attack.h"
#include "game/combat/combat_attributes.h"
#include "game/core/utilities/movement_math.h"
#include "game/figures/animator_events_listener.h"
#include "game/figures/devices/device.h"
#include "game/figures/effects.h"

namespace game {

// ---- AttackAnimationsHandler

REGISTER(AttackAnimationsHandler)
void AttackAnimationsHandler::Describe(Fields<AttackAnimationsHandler>& fields) {
    FIELDS(_animator, _animatorEventsListener, _attackEndParam);
}

void AttackAnimationsHandler::OnCreate() { _animator->keepsState = true; }

void AttackAnimationsHandler::OnEnable() {
    AttributeHandler::OnEnable();
    WhileEnabled(_animatorEventsListener->OnEventReceived.Subscribe(
        [this](const std::string& text) { HandleAnimatorEvent(text); }));
}

void AttackAnimationsHandler::HandleAttributeAdding(const Type& tag, Attribute& attribute) {
    if (IsEffect<AttackEffectAttribute>(tag, attribute)) _animator->SetTrigger("Attack");
}

void AttackAnimationsHandler::HandleAnimatorEvent(const std::string& text) {
    // The listener passes on other events too, so only the configured text ends the attack.
    if (text != _attackEndParam) return;
    _attributable->RemoveAttribute<EffectsTag, AttackEffectAttribute>();
    // The device carries an attack effect of its own, which has to end together with the unit's. A
    // unit without a device is fine.
    if (const Ref<Device> device = _attributable->GetValue<VariablesTag, DeviceAttribute>())
        device->RemoveAttribute<EffectsTag, AttackEffectAttribute>();
}

// ---- MovementAnimationsHandler

REGISTER(MovementAnimationsHandler)
void MovementAnimationsHandler::Describe(Fields<MovementAnimationsHandler>& fields) { FIELDS(_animator, _damping); }

void MovementAnimationsHandler::OnUpdate() {
    const vec3 inWorld = _attributable->GetValue<VariablesTag, MoveDirectionAttribute>();
    // The height is dropped before normalising, so that it doesn't shorten the result: (3, 4, 0)
    // becomes (1, 0, 0), whereas the other order would leave 0.6 in x.
    const vec3 direction =
        Normalize(ExcludeY(GetAnimatorMovementDirection(_animator->GetTransform().GetForward(), inWorld)));
    const float delta = Clock::Current().GetDelta();
    _animator->SetFloat("Horizontal Velocity", direction.x, _damping, delta);
    _animator->SetFloat("Forward Velocity", direction.z, _damping, delta);
}

// ---- ShootAnimationsHandler

REGISTER(ShootAnimationsHandler)
void ShootAnimationsHandler::Describe(Fields<ShootAnimationsHandler>& fields) { FIELDS(_animator, _damping); }

void ShootAnimationsHandler::OnUpdate() {
    const bool hasTarget = _attributable->GetValue<VariablesTag, CombatTargetAttribute>().Get();
    // The flag is a float so that damping can blend between 0 and 1 instead of jumping.
    _animator->SetFloat("IsAiming", hasTarget ? 1 : 0, _damping, Clock::Current().GetDelta());
}

void ShootAnimationsHandler::HandleAttributeAdding(const Type& tag, Attribute& attribute) {
    if (!IsEffect<ShootEffectAttribute>(tag, attribute)) return;
    _animator->SetTrigger("Shoot");
    // The trigger now carries the request, so the attribute needn't wait for an animation event as
    // an attack does.
    _attributable->RemoveAttribute<EffectsTag, ShootEffectAttribute>();
}

}  // namespace game
