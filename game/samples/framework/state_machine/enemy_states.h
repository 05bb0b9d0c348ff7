#pragma once
// The states of enemies neither move nor attack by themselves. They set the unit's move target, turn it and add requests
// to its store, and its handlers do the rest.

#include "game/core/attributes/tags.h"
#include "game/core/utilities/stop_watch.h"
#include "game/samples/framework/movement/steering.h"
#include "game/samples/framework/state_machine/state_machine.h"

namespace game {

class Device;
class DeviceAttribute;

// The unit turns toward its target. Without one, it may turn back to where it looked at first.
class IdleState : public BaseState {
    REFLECTED(IdleState, BaseState)
public:
    IdleState(const IAttributable& attributable, Transform& transform, const vec3& startLookDirection,
              bool useStartRotation);
    void Update() override;

private:
    TargetReader _target;
    Turner _turner;
    vec3 _startLookDirection;
    bool _useStartRotation;
};

// The unit walks from point to point and rests at each for `patrollRate` seconds. The state is completed while it rests,
// and it can't be updated without a point.
class PatrollingState : public BaseState {
    REFLECTED(PatrollingState, BaseState)
public:
    PatrollingState(const IAttributable& attributable, Transform& transform, std::vector<Ref<Transform>> patrollPoints,
                    float patrollRate, float stopDistance);
    void Enter(IStateMachine& stateMachine) override;
    void Update() override;
    void Exit() override { _walker.Stop(); }

private:
    Walker _walker;
    Turner _turner;
    std::vector<Ref<Transform>> _patrollPoints;
    float _patrollRate, _stopDistance;
    StopWatch _watch;
    size_t _targetPointIndex = 0;
};

// The unit walks to its target. The state is completed while it is near enough, or has no target.
class ChasingState : public BaseState {
    REFLECTED(ChasingState, BaseState)
public:
    ChasingState(const IAttributable& attributable, Transform& transform, float stopDistance);
    void Update() override;
    void Exit() override { _walker.Stop(); }

private:
    TargetReader _target;
    Walker _walker;
    Turner _turner;
    float _stopDistance;
};

// The unit attacks once, with its device or without one. The state is completed when the attack is over and the reload
// has been requested.
class AttackState : public BaseState {
    REFLECTED(AttackState, BaseState)
public:
    explicit AttackState(IAttributable& attributable);
    void Enter(IStateMachine& stateMachine) override;
    void Exit() override { _onAttributeRemoved.Unsubscribe(); }

private:
    void HandleAttackEnd();

    Ref<IAttributable> _attributable;
    TargetReader _target;
    Ref<DeviceAttribute> _deviceAttribute;
    Subscription _onAttributeRemoved;
};

// After `startDelay` seconds the unit fires as fast as its device allows. The state is completed when the magazine has
// been emptied and reloaded, or when the target is gone.
class ShootingState : public BaseState {
    REFLECTED(ShootingState, BaseState)
public:
    ShootingState(IAttributable& attributable, Transform& transform, float startDelay);
    void Enter(IStateMachine& stateMachine) override;
    void Update() override;
    void Exit() override;

private:
    void RequestReload() { _attributable->AddAttribute<EffectsTag, RefreshEffectAttribute>(); }

    Ref<IAttributable> _attributable;
    TargetReader _target;
    Ref<DeviceAttribute> _deviceAttribute;
    Turner _turner;
    StopWatch _delayWatch;
    float _startDelay;
    Subscriptions _deviceEvents;
};

}  // namespace game
