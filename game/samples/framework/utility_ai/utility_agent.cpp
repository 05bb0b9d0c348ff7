/*
 * The agent holds a list of actions and updates one of them in each frame while its unit lives. It
 * leaves the current action only if that can be interrupted and another one rates above 0. The old
 * action is then exited before the new one is entered and updated, all in the same frame. Death
 * exits the current action even if it can't be interrupted.
 */
#include "game/samples/framework/utility_ai/utility_agent.h"

#include "engine/base/register.h"
#include "engine/tasks/waits.h"
#include "game/combat/attack.h"
#include "game/core/attributes/tags.h"
#include "game/figures/devices/device.h"
#include "game/samples/framework/unit.h"

namespace game {

REGISTER(BasicUtilityAIAgent)
void BasicUtilityAIAgent::Describe(Fields<BasicUtilityAIAgent>& fields) { FIELDS(_unit); }

void BasicUtilityAIAgent::OnEnable() {
    _isAgentActive = true;
    WhileEnabled(_unit->OnDead.Subscribe([this](Unit& unit) { OnDeadHandler(unit); }));
}

void BasicUtilityAIAgent::OnDeadHandler(Unit& unit) {
    _isAgentActive = false;
    if (_currentAction) _currentAction->Exit();
    _currentAction = nullptr;
    unit.SetValue<VariablesTag, CombatTargetAttribute>(nullptr);
}

Task<Device*> BasicUtilityAIAgent::WaitForDevice() {
    while (!_unit->GetValue<VariablesTag, DeviceAttribute>()) co_await NextFrame();
    co_return _unit->GetValue<VariablesTag, DeviceAttribute>().Get();
}

void BasicUtilityAIAgent::OnUpdate() {
    if (!CanUpdateAction()) return;
    const bool mayChange = !_currentAction || _currentAction->CanBeInterrupted();
    if (IAction* best = mayChange ? FindBestAction() : nullptr) {
        if (_currentAction) _currentAction->Exit();
        _currentAction = best;
        best->Enter();
        _currentActionName = best->Name();
    }
    if (_currentAction) _currentAction->Update();
}

IAction* BasicUtilityAIAgent::FindBestAction() const {
    IAction* bestAction = nullptr;
    float bestUtility = 0;
    for (const auto& action : _actions) {
        if (action.get() == _currentAction) continue;
        // Ratings of 0.4, 0.7 and 0.7 yield the second action. If none is above 0, the result is
        // null and the current action goes on.
        if (const float utility = action->CalculateUtility(); utility > bestUtility) {
            bestAction = action.get();
            bestUtility = utility;
        }
    }
    return bestAction;
}

}  // namespace game
