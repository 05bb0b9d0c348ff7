#pragma once
// A utility agent leads an enemy without fixed transitions. In each frame its actions rate themselves, and it changes to
// the best one. The current action is not rated, so any other one that rates above 0 replaces it, unless it can't be
// interrupted.

#include <memory>
#include <vector>

#include "engine/scene/component.h"
#include "game/names.h"

namespace game {

class Device;
class Unit;

class IAction {
public:
    virtual ~IAction() = default;
    virtual std::string_view Name() const = 0;  // of its class
    virtual bool CanBeInterrupted() const = 0;
    virtual float CalculateUtility() = 0;
    virtual void Enter() = 0;
    virtual void Exit() = 0;
    virtual void Update() = 0;
};

class BasicUtilityAIAgent : public Component {
    REFLECTED(BasicUtilityAIAgent, Component)
    static void Describe(Fields<BasicUtilityAIAgent>& fields);

public:
    IAction* CurrentAction() const { return _currentAction; }                  // or none
    std::string_view CurrentActionName() const { return _currentActionName; }  // of the last one entered
    // If two actions have the same utility, the one that was added first wins.
    void AddAction(std::shared_ptr<IAction> action) { _actions.push_back(std::move(action)); }
    bool CanUpdateAction() const { return !_actions.empty() && _isAgentActive; }
    // The agent rests until it is enabled again.
    void OnDeadHandler(Unit& unit);

protected:
    void OnEnable() override;
    void OnStart() override { SetupActions().Forget(); }
    void OnUpdate() override;

    virtual Task<> SetupActions() = 0;
    Task<Device*> WaitForDevice();

    Ref<Unit> _unit;

private:
    IAction* FindBestAction() const;

    std::string_view _currentActionName;
    std::vector<std::shared_ptr<IAction>> _actions;
    IAction* _currentAction = nullptr;
    bool _isAgentActive = false;
};

}  // namespace game
