/*
 * Runs one active state and the transitions that leave it. LogicUpdate updates the state and may
 * then pass control to ChangeState, which leaves the old state before it enters the new one.
 */
#include "game/samples/framework/state_machine/state_machine.h"

#include "engine/base/register.h"

namespace game {

REGISTER(BaseState)

void BaseState::Enter(IStateMachine& stateMachine) {
    _stateMachine = &stateMachine;
    _stage = StateStage::Running;
}

BaseTransition::BaseTransition(std::shared_ptr<IState> currentState, std::shared_ptr<IState> nextState,
                               std::shared_ptr<IStateCondition> stateCondition)
    : _nextState(std::move(nextState)),
      _currentState(std::move(currentState)),
      _stateCondition(std::move(stateCondition)) {}

// What a state does may end its unit, which resets the machine. The machine therefore holds a state during each call.

void StateMachine::ChangeState(std::shared_ptr<IState> state) {
    if (const std::shared_ptr<IState> left = _activeState) {
        left->Exit();
        OnStateExit.Raise(*left);
    }
    // The new state is active before Enter runs, so Enter and the listeners already see it through
    // ActiveState.
    _activeState = state;
    state->Enter(*this);
    OnStateEnter.Raise(*state);
}

void StateMachine::AddTransition(std::shared_ptr<ITransition> transition) {
    // The key is a bare address. It stays valid because the stored transition shares ownership of
    // its state.
    _transitions[transition->CurrentState().get()].push_back(transition);
}

void StateMachine::LogicUpdate() {
    if (const std::shared_ptr<IState> state = _activeState) state->Update();
    // The update may have reset the machine, so the active state is looked at again.
    if (!_activeState) {
        _activeStateName = _activeStateStage = "None";
        return;
    }
    // At most one transition is taken per frame, and the new state gets its first update in the
    // next one.
    if (const auto* transitions = _transitions.Find(_activeState.get()))
        for (const auto& transition : *transitions)
            if (transition->CheckCondition()) return ChangeState(transition->NextState());
    _activeStateName = _activeState->Name();
    _activeStateStage = _activeState->Stage() == StateStage::Running ? "Running" : "Completed";
}

void StateMachine::PhysicsUpdate() {
    if (const std::shared_ptr<IState> state = _activeState) state->PhysicsUpdate();
}

void StateMachine::Reset() {
    // Exit runs while the state is still active and the transitions still exist.
    if (const std::shared_ptr<IState> state = _activeState) state->Exit();
    _activeState = nullptr;
    _transitions = {};
}

DataRef StateMachine::FindData(const std::string& key) const {
    const DataRef* data = _data.Find(key);
    return data ? *data : DataRef();
}

}  // namespace game
