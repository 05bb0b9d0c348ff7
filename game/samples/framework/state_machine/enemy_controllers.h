#pragma once
// These controllers lead an enemy with a state machine. They build it each time they are enabled, as soon as the unit
// holds a device, and stop driving it when the unit dies.

#include "engine/scene/component.h"
#include "game/core/attributes/attributable.h"
#include "game/samples/framework/state_machine/state_machine.h"

namespace game {

class Device;

class EnemyController : public Component {
    REFLECTED(EnemyController, Component)
    static void Describe(Fields<EnemyController>& fields);

public:
    const StateMachine& GetStateMachine() const { return _stateMachine; }

protected:
    static constexpr float AngleError = 10;  // An enemy attacks when it faces its target as well as this.

    void OnEnable() override;
    void OnUpdate() override;
    void OnFixedUpdate() override;
    void OnDisable() override;

    // Waits until the unit holds a device, and reads that one's attack distance.
    Task<> ReceiveDeviceCharacteristics(CancelToken untilDisabled);
    // Makes the states and transitions, and enters the idle state.
    void SetupStateMachine();
    virtual std::shared_ptr<BaseState> MakeAttackState() const = 0;
    virtual void AddTransitions() = 0;

    void AddTransition(std::shared_ptr<IState> from, std::shared_ptr<IState> to, std::shared_ptr<IStateCondition> when);
    std::shared_ptr<IStateCondition> HasPatrolRoute() const;

    Ref<IAttributable> _attributable;
    Ref<Transform> _transform;
    float _contactRange = 0.75f;  // A chase stops at this share of the attack distance.
    Ref<Device> _device;
    float _attackDistance = 0;  // of the device, when the machine was built
    std::shared_ptr<BaseState> _patrolState, _idleState, _chasingState, _attackState;

private:
    Task<> Begin(CancelToken untilDisabled);

    std::vector<Ref<Transform>> _patrolPoints;  // An enemy patrols when it has more than one.
    StateMachine _stateMachine;
    bool _isDead = false;
};

// The enemy runs up to its target and strikes. Once it has had a target it never patrols again.
class MeleeEnemyController : public EnemyController {
    REFLECTED(MeleeEnemyController, EnemyController)
protected:
    std::shared_ptr<BaseState> MakeAttackState() const override;
    void AddTransitions() override;
};

// The enemy walks until its target is in range and in sight, and empties its magazine at it.
class RangedEnemyController : public EnemyController {
    REFLECTED(RangedEnemyController, EnemyController)
    static void Describe(Fields<RangedEnemyController>& fields);

protected:
    std::shared_ptr<BaseState> MakeAttackState() const override;
    void AddTransitions() override;

private:
    float _shootDelay = 0.5f;     // seconds before the first shot of a magazine
    uint32_t _obstaclesMask = 0;  // what blocks the line of fire
};

}  // namespace game
