#pragma once
// The state machine that leads enemies has one active state. In each frame it updates that state, and then takes the
// first of the state's transitions whose condition holds.
//
//     machine.AddTransition(std::make_shared<BaseTransition>(idle, chasing, hasTarget));
//     machine.ChangeState(idle);
//     machine.LogicUpdate();  // in every frame

#include <memory>
#include <string>
#include <vector>

#include "engine/base/event.h"
#include "engine/base/map.h"
#include "game/core/data_ref.h"

namespace game {

class IStateMachine;

enum class StateStage { Running, Completed };

class IState {
public:
    virtual ~IState() = default;
    virtual std::string_view Name() const = 0;  // of its class
    virtual StateStage Stage() const = 0;
    virtual void Enter(IStateMachine& stateMachine) = 0;
    virtual void Update() = 0;
    virtual void PhysicsUpdate() = 0;
    virtual void Exit() = 0;
};

class IStateCondition {
public:
    virtual ~IStateCondition() = default;
    virtual bool Check() const = 0;
};

class ITransition {
public:
    virtual ~ITransition() = default;
    virtual const std::shared_ptr<IState>& CurrentState() const = 0;
    virtual const std::shared_ptr<IState>& NextState() const = 0;
    virtual bool CheckCondition() const = 0;
};

class IStateMachine {
public:
    virtual ~IStateMachine() = default;
    virtual IState* ActiveState() const = 0;  // or none
    // A change to the active state leaves it and enters it again.
    virtual void ChangeState(std::shared_ptr<IState> state) = 0;
    virtual void AddTransition(std::shared_ptr<ITransition> transition) = 0;

    // States can leave data for each other under a key. The machine owns it, as a view owns what it shows.
    virtual void SetData(const std::string& key, DataRef value) = 0;
    template <class T>
    T* GetData(const std::string& key) const {  // or none
        return FindData(key).template As<T>();
    }

protected:
    virtual DataRef FindData(const std::string& key) const = 0;
};

class BaseState : public Object, public IState {
    REFLECTED(BaseState, Object, IState)
public:
    std::string_view Name() const override { return GetType().name; }
    StateStage Stage() const override { return _stage; }
    void Enter(IStateMachine& stateMachine) override;
    void Exit() override {}
    void Update() override {}
    void PhysicsUpdate() override {}

protected:
    StateStage _stage = StateStage::Running;
    IStateMachine* _stateMachine = nullptr;
};

class BaseTransition : public ITransition {
public:
    BaseTransition(std::shared_ptr<IState> currentState, std::shared_ptr<IState> nextState,
                   std::shared_ptr<IStateCondition> stateCondition);

    const std::shared_ptr<IState>& CurrentState() const override { return _currentState; }
    const std::shared_ptr<IState>& NextState() const override { return _nextState; }
    bool CheckCondition() const override { return _stateCondition->Check(); }

private:
    std::shared_ptr<IState> _nextState, _currentState;
    std::shared_ptr<IStateCondition> _stateCondition;
};

class StateMachine : public IStateMachine {
public:
    Event<IState&> OnStateEnter, OnStateExit;

    IState* ActiveState() const override { return _activeState.get(); }
    void ChangeState(std::shared_ptr<IState> state) override;
    void AddTransition(std::shared_ptr<ITransition> transition) override;
    void SetData(const std::string& key, DataRef value) override { _data[key] = std::move(value); }

    void LogicUpdate();    // once a frame
    void PhysicsUpdate();  // once a physics step
    // Leaves the active state without an event, and forgets it and all transitions. The data stays.
    void Reset();

    // These are for developers. They tell of the last frame in which no transition was taken.
    std::string_view ActiveStateName() const { return _activeStateName; }
    std::string_view ActiveStateStage() const { return _activeStateStage; }

protected:
    DataRef FindData(const std::string& key) const override;

private:
    std::shared_ptr<IState> _activeState;
    std::string_view _activeStateName, _activeStateStage;
    Map<std::string, DataRef> _data;
    Map<const IState*, std::vector<std::shared_ptr<ITransition>>> _transitions;  // by the state that they leave
};

}  // namespace game
