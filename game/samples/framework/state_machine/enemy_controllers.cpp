/*
 * Builds and drives the state machine of an enemy. OnEnable starts Begin, which waits for the
 * device, makes the states, lets the derived class add its transitions and enters the idle state.
 * Until then the machine has no active state, so the updates do nothing. The order in which a
 * derived class adds transitions is their priority, because the machine takes the first one that
 * holds.
 */
#include "game/samples/framework/state_machine/enemy_controllers.h"

#include "engine/base/register.h"
#include "engine/tasks/waits.h"
#include "game/figures/devices/device.h"
#include "game/figures/effects.h"
#include "game/samples/framework/state_machine/enemy_states.h"
#include "game/samples/framework/state_machine/state_conditions.h"

namespace game {

using AI::And, AI::Completed, AI::If, AI::Not, AI::Or;

// ---- EnemyController

REGISTER(EnemyController)
void EnemyController::Describe(Fields<EnemyController>& fields) {
    FIELDS(_attributable, _transform, _patrolPoints, _contactRange);
}

void EnemyController::OnEnable() {
    // Death only stops the updates. The active state is not left until OnDisable resets the
    // machine.
    WhileEnabled(_attributable->OnAttributeAdded.Subscribe([this](const Type& tag, Attribute& attribute) {
        if (IsEffect<DeathAttribute>(tag, attribute)) _isDead = true;
    }));
    Begin(UntilDisabled()).Forget();
}

void EnemyController::OnUpdate() {
    if (!_isDead) _stateMachine.LogicUpdate();
}

void EnemyController::OnFixedUpdate() {
    if (!_isDead) _stateMachine.PhysicsUpdate();
}

void EnemyController::OnDisable() {
    // The same component can be enabled again, so the flag must be cleared or the next life would
    // never be updated. Reset leaves the active state, which lets it stop walking or unsubscribe.
    _isDead = false;
    _stateMachine.Reset();
}

Task<> EnemyController::Begin(CancelToken untilDisabled) {
    // The distance has to be known first, because the states and conditions copy it when they are
    // made.
    co_await ReceiveDeviceCharacteristics(untilDisabled);
    SetupStateMachine();
}

Task<> EnemyController::ReceiveDeviceCharacteristics(CancelToken untilDisabled) {
    while (!(_device = _attributable->GetValue<VariablesTag, DeviceAttribute>())) co_await NextFrame(untilDisabled);
    _attackDistance = RequireAttribute<CharacteristicsTag, AttackDistanceAttribute>(*_device)->Value();
}

void EnemyController::SetupStateMachine() {
    constexpr float PatrolRate = 2.5f;          // seconds at each point
    constexpr float PatrolStopDistance = 0.5f;  // metres
    // The list of points may be empty here. That does no harm while HasPatrolRoute guards each
    // transition into this state.
    _patrolState = Make<PatrollingState>(*_attributable, *_transform, _patrolPoints, PatrolRate, PatrolStopDistance);
    // The direction is taken now, so an idle unit without a target turns back to where it faced
    // when the machine was built.
    _idleState = Make<IdleState>(*_attributable, *_transform, _transform->GetForward(), true);
    // With an attack distance of 2 and a contact range of 0.75, the chase stops at a gap of 1.5.
    _chasingState = Make<ChasingState>(*_attributable, *_transform, _attackDistance * _contactRange);
    _attackState = MakeAttackState();
    // All four states must exist by now, since the transitions copy their pointers.
    AddTransitions();
    _stateMachine.ChangeState(_idleState);
}

void EnemyController::AddTransition(std::shared_ptr<IState> from, std::shared_ptr<IState> to,
                                    std::shared_ptr<IStateCondition> when) {
    _stateMachine.AddTransition(std::make_shared<BaseTransition>(std::move(from), std::move(to), std::move(when)));
}

std::shared_ptr<IStateCondition> EnemyController::HasPatrolRoute() const {
    return If([this] { return _patrolPoints.size() > 1; });
}

// ---- MeleeEnemyController

REGISTER(MeleeEnemyController)

std::shared_ptr<BaseState> MeleeEnemyController::MakeAttackState() const { return Make<AttackState>(*_attributable); }

void MeleeEnemyController::AddTransitions() {
    const IAttributable& unit = *_attributable;
    const auto hasTarget = std::make_shared<AI::TargetExistCondition>(unit);
    // This is the same limit at which ChasingState stops, so a unit that has finished its approach
    // also counts as near.
    const auto isNear =
        std::make_shared<AI::DistanceToTargetCondition>(unit, *_transform, _attackDistance * _contactRange);
    const auto isFacing = std::make_shared<AI::FacingTargetCondition>(unit, *_transform, AngleError);
    const auto isReady = If([this] { return !HasAnyEffect<AttackEffectAttribute, ReloadEffectAttribute>(*_device); });

    AddTransition(_patrolState, _chasingState, hasTarget);
    AddTransition(_idleState, _chasingState, hasTarget);
    AddTransition(_idleState, _patrolState, And({Not(hasTarget), HasPatrolRoute()}));
    AddTransition(_chasingState, _attackState, And({hasTarget, isNear, isFacing, isReady}));
    // Without a target the finished attack stays active until a new one appears.
    AddTransition(_attackState, _chasingState, And({hasTarget, Completed(_attackState)}));
}

// ---- RangedEnemyController

REGISTER(RangedEnemyController)
void RangedEnemyController::Describe(Fields<RangedEnemyController>& fields) { FIELDS(_shootDelay, _obstaclesMask); }

std::shared_ptr<BaseState> RangedEnemyController::MakeAttackState() const {
    return Make<ShootingState>(*_attributable, *_transform, _shootDelay);
}

void RangedEnemyController::AddTransitions() {
    const IAttributable& unit = *_attributable;
    // A unit that comes back from its pool may hold another device than before, so the muzzle is looked up each time.
    Transform& muzzle = *RequireAttribute<ParametersTag, SpawnPointAttribute>(*_device)->Value();
    const auto hasTarget = std::make_shared<AI::TargetExistCondition>(unit);
    // The full attack distance is used here, while the chase would walk on to the contact range.
    // With a distance of 10, a unit that sees its target stops chasing at 10, and one that doesn't
    // goes on toward 7.5.
    const auto isInRange = std::make_shared<AI::DistanceToTargetCondition>(unit, *_transform, _attackDistance);
    const auto isInSight = std::make_shared<AI::NoObstacleCondition>(unit, muzzle, _obstaclesMask);
    const auto isFacing = std::make_shared<AI::FacingTargetCondition>(unit, *_transform, AngleError);
    const auto isReady = If([this] { return !HasAnyEffect<ShootEffectAttribute, ReloadEffectAttribute>(*_device); });

    AddTransition(_patrolState, _chasingState, hasTarget);
    AddTransition(_idleState, _chasingState, And({hasTarget, Or({Not(isInRange), Not(isInSight)})}));
    // Range and sight need no test here. The chase above is tried first and holds whenever either
    // of them fails, so this line must stay below it.
    AddTransition(_idleState, _attackState, And({hasTarget, isFacing, isReady}));
    AddTransition(_idleState, _patrolState, And({Not(hasTarget), HasPatrolRoute()}));
    AddTransition(_chasingState, _idleState,
                  Or({Not(hasTarget), And({isInRange, isInSight}), Completed(_chasingState)}));
    AddTransition(_attackState, _idleState, Completed(_attackState));
}

}  // namespace game
