#pragma once
// These conditions guard the transitions of a state machine. They have a namespace of their own, because the conditions
// of the game's data (game/core/conditions) use some of the same names. A condition about a unit's target is false while
// the unit has none.

#include <functional>

#include "engine/input/key.h"
#include "game/samples/framework/movement/steering.h"
#include "game/samples/framework/state_machine/state_machine.h"

namespace game::AI {

using ConditionPointer = std::shared_ptr<IStateCondition>;

class TrueCondition : public IStateCondition {
public:
    bool Check() const override { return true; }
};

class FalseCondition : public IStateCondition {
public:
    bool Check() const override { return false; }
};

// The base of the conditions that are made of others.
class NestingCondition : public IStateCondition {
public:
    explicit NestingCondition(std::vector<ConditionPointer> conditions) : _conditions(std::move(conditions)) {}
    // Gives the nested conditions their services, at any depth.
    void Construct(Container& resolver) const;

protected:
    std::vector<ConditionPointer> _conditions;
};

class AndCondition : public NestingCondition {
public:
    using NestingCondition::NestingCondition;
    bool Check() const override { return std::ranges::all_of(_conditions, &IStateCondition::Check); }
};

class OrCondition : public NestingCondition {
public:
    using NestingCondition::NestingCondition;
    bool Check() const override { return std::ranges::any_of(_conditions, &IStateCondition::Check); }
};

class NotCondition : public NestingCondition {
public:
    explicit NotCondition(ConditionPointer stateCondition) : NestingCondition({std::move(stateCondition)}) {}
    bool Check() const override { return !_conditions.front()->Check(); }
};

class PredicateCondition : public IStateCondition {
public:
    explicit PredicateCondition(std::function<bool()> predicate) : _predicate(std::move(predicate)) {}
    bool Check() const override { return _predicate(); }

private:
    std::function<bool()> _predicate;
};

class StateComplatedCondition : public IStateCondition {
public:
    explicit StateComplatedCondition(std::shared_ptr<IState> state) : _state(std::move(state)) {}
    bool Check() const override { return _state->Stage() == StateStage::Completed; }

private:
    std::shared_ptr<IState> _state;
};

// The key is held down.
class KeyPressedCondition : public IStateCondition {
public:
    explicit KeyPressedCondition(Key key) : _key(key) {}
    bool Check() const override;

private:
    Key _key;
};

class TargetExistCondition : public IStateCondition {
public:
    explicit TargetExistCondition(const IAttributable& attributable) : _target(attributable) {}
    bool Check() const override { return _target.Get(); }

private:
    TargetReader _target;
};

// Two transforms are at most so many metres apart. The target may be none.
class DistanceCondition : public IStateCondition {
public:
    DistanceCondition(Transform& origin, Transform* target, float distance)
        : _origin(&origin), _target(target), _distance(distance) {}
    bool Check() const override;

private:
    Ref<Transform> _origin, _target;
    float _distance;
};

// The edge of the target is at most so many metres away.
class DistanceToTargetCondition : public IStateCondition {
public:
    DistanceToTargetCondition(const IAttributable& attributable, Transform& transform, float distance)
        : _target(attributable), _transform(&transform), _distance(distance) {}
    bool Check() const override;

private:
    TargetReader _target;
    Ref<Transform> _transform;
    float _distance;
};

// The error is 0 when the transform faces the target, 90 when that is at its side and 180 when it is behind. In between
// it follows the cosine rather than the angle, so an error of 10 allows about 27 degrees.
class FacingTargetCondition : public IStateCondition {
public:
    FacingTargetCondition(const IAttributable& attributable, Transform& transform, float angleError)
        : _target(attributable), _transform(&transform), _angleError(angleError) {}
    bool Check() const override;

private:
    TargetReader _target;
    Ref<Transform> _transform;
    float _angleError;
};

// Nothing on these layers stands between the origin and the target's centre.
class NoObstacleCondition : public IStateCondition {
public:
    NoObstacleCondition(const IAttributable& attributable, Transform& origin, uint32_t obstaclesMask)
        : _target(attributable), _origin(&origin), _obstaclesMask(obstaclesMask) {}
    bool Check() const override;

private:
    TargetReader _target;
    Ref<Transform> _origin;
    uint32_t _obstaclesMask;
};

// ---- These keep a table of transitions short: And({hasTarget, Not(isInRange)}).

inline ConditionPointer And(std::vector<ConditionPointer> all) {
    return std::make_shared<AndCondition>(std::move(all));
}
inline ConditionPointer Or(std::vector<ConditionPointer> any) { return std::make_shared<OrCondition>(std::move(any)); }
inline ConditionPointer Not(ConditionPointer condition) { return std::make_shared<NotCondition>(std::move(condition)); }
inline ConditionPointer If(std::function<bool()> predicate) {
    return std::make_shared<PredicateCondition>(std::move(predicate));
}
inline ConditionPointer Completed(std::shared_ptr<IState> state) {
    return std::make_shared<StateComplatedCondition>(std::move(state));
}

}  // namespace game::AI
