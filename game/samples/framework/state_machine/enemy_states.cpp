/*
 * Turns the decisions of the state machine into steering and attribute requests. Enter prepares a
 * state and may complete it at once, Update steers or requests in each frame, and Exit undoes what
 * would outlast the state, such as a walk or a subscription. The states report back through
 * _stage, which the transitions read. The state objects are entered many times, so whatever must
 * start afresh is reset in Enter or Exit.
 */
#include "game/samples/framework/state_machine/enemy_states.h"

#include "engine/base/clock.h"
#include "engine/base/register.h"
#include "game/figures/devices/device.h"
#include "game/figures/effects.h"

namespace game {

REGISTER(IdleState)
REGISTER(PatrollingState)
REGISTER(ChasingState)
REGISTER(AttackState)
REGISTER(ShootingState)

// ---- IdleState

IdleState::IdleState(const IAttributable& attributable, Transform& transform, const vec3& startLookDirection,
                     bool useStartRotation)
    : _target(attributable),
      _turner(attributable, transform),
      _startLookDirection(startLookDirection),
      _useStartRotation(useStartRotation) {}

void IdleState::Update() {
    if (const ICombatTarget* target = _target.Get())
        _turner.TurnTo(*target);
    else if (_useStartRotation)
        _turner.TurnAlong(_startLookDirection);
}

// ---- PatrollingState

PatrollingState::PatrollingState(const IAttributable& attributable, Transform& transform,
                                 std::vector<Ref<Transform>> patrollPoints, float patrollRate, float stopDistance)
    : _walker(attributable, transform),
      _turner(attributable, transform),
      _patrollPoints(std::move(patrollPoints)),
      _patrollRate(patrollRate),
      _stopDistance(stopDistance) {}

void PatrollingState::Enter(IStateMachine& stateMachine) {
    BaseState::Enter(stateMachine);
    // The rest starts anew on each entry, but the point index is kept, so an interrupted patrol
    // goes on to the same point.
    _watch.Reset();
}

void PatrollingState::Update() {
    // The checked access throws if there are no points.
    const vec3 point = _patrollPoints.at(_targetPointIndex)->GetPosition();
    if (glm::distance(_walker.GetPosition(), point) > _stopDistance) {
        _walker.WalkTo(point);
        _stage = StateStage::Running;
        return;
    }
    _turner.TurnTo(point);
    _watch.Tick(Clock::Current().GetDelta());
    if (_watch.Check(_patrollRate)) {
        _watch.Reset();
        // The index wraps around: with three points, 2 is followed by (2 + 1) % 3 = 0. The stage
        // is still completed in this frame and becomes running when the next update finds the new
        // point too far away.
        _targetPointIndex = (_targetPointIndex + 1) % _patrollPoints.size();
    }
    _stage = StateStage::Completed;
}

// ---- ChasingState

ChasingState::ChasingState(const IAttributable& attributable, Transform& transform, float stopDistance)
    : _target(attributable),
      _walker(attributable, transform),
      _turner(attributable, transform),
      _stopDistance(stopDistance) {}

void ChasingState::Update() {
    const ICombatTarget* target = _target.Get();
    // The target may move, so the gap and the destination are taken again in each frame. A
    // completed chase returns to running when the target gets away.
    if (target && GetGap(_walker.GetPosition(), *target) > _stopDistance) {
        _walker.WalkTo(target->GetTransform().GetPosition());
        _stage = StateStage::Running;
        return;
    }
    _walker.Stop();
    if (target) _turner.TurnTo(*target);
    _stage = StateStage::Completed;
}

// ---- AttackState

AttackState::AttackState(IAttributable& attributable)
    : _attributable(&attributable),
      _target(attributable),
      _deviceAttribute(RequireAttribute<VariablesTag, DeviceAttribute>(attributable)) {}

void AttackState::Enter(IStateMachine& stateMachine) {
    BaseState::Enter(stateMachine);
    const Ref<Device> device = _deviceAttribute->Value();
    // Nothing can be attacked without a target or with a device that has no owner. The state then
    // completes without a request, so that its transitions can still lead out of it.
    if (!_target.Get() || (device && !device->Owner())) {
        _stage = StateStage::Completed;
        return;
    }
    // The attack effect is watched on the device if there is one, and otherwise on the unit
    // itself.
    const IAttributable& watched = device ? *device : *_attributable;
    // The subscription comes before the request, so that even an attack that ended within
    // AddAttribute would be noticed.
    _onAttributeRemoved = watched.OnAttributeRemoved.Subscribe([this](const Type& tag, Attribute& attribute) {
        if (IsEffect<AttackEffectAttribute>(tag, attribute)) HandleAttackEnd();
    });
    if (device)
        _attributable->AddAttribute<EffectsTag, UseEffectAttribute>();
    else
        _attributable->AddAttribute<EffectsTag, AttackEffectAttribute>();
}

void AttackState::HandleAttackEnd() {
    if (_deviceAttribute->Value())
        _attributable->AddAttribute<EffectsTag, RefreshEffectAttribute>();
    else
        _attributable->AddAttribute<EffectsTag, ReloadEffectAttribute>();
    _stage = StateStage::Completed;
}

// ---- ShootingState

ShootingState::ShootingState(IAttributable& attributable, Transform& transform, float startDelay)
    : _attributable(&attributable),
      _target(attributable),
      _deviceAttribute(RequireAttribute<VariablesTag, DeviceAttribute>(attributable)),
      _turner(attributable, transform),
      _startDelay(startDelay) {}

void ShootingState::Enter(IStateMachine& stateMachine) {
    BaseState::Enter(stateMachine);
    const Ref<Device> device = _deviceAttribute->Value();
    if (!_target.Get() || !device) {
        _stage = StateStage::Completed;
        return;
    }
    // The two subscriptions form a chain: the device asks for a reload, the unit requests it, and
    // the end of the reload effect completes the state.
    _deviceEvents.Add(device->OnAttributeAdded.Subscribe([this](const Type& tag, Attribute& attribute) {
        if (IsEffect<ReloadRequiredAttribute>(tag, attribute)) RequestReload();
    }));
    _deviceEvents.Add(device->OnAttributeRemoved.Subscribe([this](const Type& tag, Attribute& attribute) {
        if (IsEffect<ReloadEffectAttribute>(tag, attribute)) _stage = StateStage::Completed;
    }));
    // If the device already needs a reload on entry, the event above has been missed. The reload
    // is requested here, and the state completes without waiting for it.
    if (HasAnyEffect<ReloadRequiredAttribute>(*device)) {
        RequestReload();
        _stage = StateStage::Completed;
    }
}

void ShootingState::Update() {
    // The machine updates a state before it checks the transitions, so a state that Enter has
    // completed still gets here once and must not fire.
    if (_stage == StateStage::Completed) return;
    const ICombatTarget* target = _target.Get();
    if (!target) {
        _stage = StateStage::Completed;
        return;
    }
    _delayWatch.Tick(Clock::Current().GetDelta());
    // The watch is not reset after the delay, so from then on a use request is added in every
    // frame until the state completes.
    if (!_delayWatch.Check(_startDelay)) return;
    _turner.TurnTo(*target);
    _attributable->AddAttribute<EffectsTag, UseEffectAttribute>();
}

void ShootingState::Exit() {
    // The next entry has to wait the full delay again, and the handlers must not act or pile up
    // once another state is active.
    _delayWatch.Reset();
    _deviceEvents.Unsubscribe();
}

}  // namespace game
