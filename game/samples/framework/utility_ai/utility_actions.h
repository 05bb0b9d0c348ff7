#pragma once
// A utility agent chooses among these actions. Create them with Make, because some of them wait.

#include "game/core/utilities/stop_watch.h"
#include "game/samples/framework/movement/steering.h"
#include "game/samples/framework/utility_ai/utility_agent.h"

namespace game {

class UnitAction : public Object, public IAction {
    REFLECTED(UnitAction, Object, IAction)
public:
    explicit UnitAction(Unit& unit);

    std::string_view Name() const override { return GetType().name; }
    bool CanBeInterrupted() const override { return true; }
    void Enter() override {}
    void Exit() override {}
    void Update() override {}

protected:
    vec3 GetPosition() const;

    Ref<Unit> _unit;
    TargetReader _target;
};

// The unit does nothing. The action has its weight while there is no target.
class IdleAction : public UnitAction {
    REFLECTED(IdleAction, UnitAction)
public:
    IdleAction(Unit& unit, float basicWeight) : UnitAction(unit), _basicWeight(basicWeight) {}
    float CalculateUtility() override { return _target.Get() ? 0 : _basicWeight; }

private:
    float _basicWeight;
};

// The unit walks to a random one of the places that the points had when the action was made, rests there for up to a
// second more than `patrolRate`, and goes on. The action has its weight while there is no target.
class PatrolAction : public IdleAction {
    REFLECTED(PatrolAction, IdleAction)
public:
    PatrolAction(Unit& unit, float basicWeight, const std::vector<Ref<Transform>>& patrolPoints, float patrolRate);
    void Enter() override;
    void Update() override;
    void Exit() override;

private:
    void DrawPoint();
    void TakePoint();

    Turner _turner;
    Walker _walker;
    std::vector<vec3> _patrolPositions;
    float _patrolRate;
    vec3 _targetPosition{0};  // The zero vector means none.
    int _targetPointIndex = 0;
    StopWatch _watch;
};

// The base of the actions that rate 0 without a target, and can't be interrupted from their Enter until they are done.
class CombatAction : public UnitAction {
    REFLECTED(CombatAction, UnitAction)
public:
    using UnitAction::UnitAction;

    bool CanBeInterrupted() const override { return !_isActive; }
    float CalculateUtility() override;
    void Enter() override;
    void Exit() override;

protected:
    virtual float Rate(const vec3& targetPosition) = 0;

    bool _isActive = false;
    CancelSource _cancellationTokenSource;  // Exit cancels it.
};

// The unit walks until its target is a metre nearer than the device reaches. The farther the target, the higher the rating.
class ChasingAction : public CombatAction {
    REFLECTED(ChasingAction, CombatAction)
public:
    ChasingAction(Unit& unit, const Device& device, float minDistance, float maxDistance);
    void Update() override;
    void Exit() override;

protected:
    float Rate(const vec3& targetPosition) override;

private:
    Walker _walker;
    Turner _turner;
    float _stopDistance, _minDistance, _maxDistance;
};

// The base of the two attacks, which add a shoot request to the unit and last for the device's attack rate.
class DeviceAttackAction : public CombatAction {
    REFLECTED(DeviceAttackAction, CombatAction)
public:
    DeviceAttackAction(Unit& unit, Device& device);
    void Enter() override;
    void Update() override;

protected:
    virtual bool IsStillAttacking() const { return false; }  // It is asked when that time is over.
    // Returns a weight that is a little higher or lower by chance, unless it is 0.
    static float Vary(float weight);

private:
    Task<> Attack(CancelToken exited);

    Ref<Device> _device;
    Turner _turner;
};

// The rating is high when the target is well within the unit's own attack distance.
class MeleeAttackAction : public DeviceAttackAction {
    REFLECTED(MeleeAttackAction, DeviceAttackAction)
public:
    MeleeAttackAction(Unit& unit, Device& device);

protected:
    float Rate(const vec3& targetPosition) override;

private:
    Ref<AttackDistanceAttribute> _attackDistanceAttribute;
};

// The rating is high when the target is just within the greater distance. The attack lasts until its request is gone.
class RangeAttackAction : public DeviceAttackAction {
    REFLECTED(RangeAttackAction, DeviceAttackAction)
public:
    RangeAttackAction(Unit& unit, Device& device, float minAttackDistance, float maxAttackDistance);

protected:
    float Rate(const vec3& targetPosition) override;
    bool IsStillAttacking() const override;

private:
    float _minAttackDistance, _maxAttackDistance;
};

}  // namespace game
