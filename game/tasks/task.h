#pragma once
// A task is something to do in the game, together with its reward. The two task lists and the daily chests consist of
// tasks. Content authors a task once, and each list works on a copy that is saved with its progress.
#include <memory>
#include <string>
#include <vector>

#include "game/core/conditions/condition.h"
#include "game/core/ids/uid.h"
#include "game/items/rewards/reward.h"
#include "game/ui/behaviours/behaviour.h"

// The namespace keeps the class apart from the engine's coroutines, which have the same name.
namespace game::Tasks {

class Task : public Object {
    REFLECTED(Task, Object)
    static void Describe(Fields<Task>& fields);

public:
    Task() = default;
    // The copy has conditions of its own. It shares the reward and the go-to step with the authored task.
    Task(const Task& authored);

    Event<Task&, int32_t> OnProgressChanged;  // Only a task that counts raises it, with its new value.
    // A task that asks for several things has no value of its own. What its members have counted must be saved, too.
    Event<> OnMemberCounted;
    Event<Task&> OnSatisfied, OnAppeared, OnGoToExecuted;

    // Starts the conditions as soon as the container has injected the task. A second call changes nothing.
    engine::Task<> Initialize();
    // Stops the conditions of a task that has left its list.
    void Dispose();

    const UID& Id() const { return _dataId; }
    void SetId(const UID& id) { _dataId = id; }
    // The text may contain "{value}", which stands for the number that the task asks for.
    const std::string& TaskText() const;
    std::string EditorLabel() const;
    const std::shared_ptr<Condition>& CompleteCondition() const { return _completeCondition; }
    const std::shared_ptr<Condition>& AppearanceCondition() const { return _appearanceCondition; }  // or none
    const std::shared_ptr<IReward>& Reward() const { return _reward; }

    bool IsGuaranteed() const { return _isGuaranteed; }
    bool IsAppeared() const { return _isGuaranteed || !_appearanceCondition || _appearanceCondition->WasSatisfied(); }
    bool IsDependentOnPrevious() const { return _isDependentOnPrevious; }
    void SetDependentTask(Task* previous) { _dependentTask = previous; }
    bool IsAccessible() const { return !_isDependentOnPrevious || !_dependentTask || _dependentTask->IsClaimed(); }

    // The task is done, and its reward has not been taken.
    bool CanBeClaimed() const { return !_isClaimed && _completeCondition->WasSatisfied(); }
    bool IsClaimed() const { return _isClaimed; }
    // The task is claimed, and no screen has played the claim yet.
    bool IsClaimedNow() const { return _isClaimedNow; }
    void Claim() { _isClaimed = _isClaimedNow = true; }
    // A screen calls it when it plays the claim.
    void SetClaimed() { _isClaimedNow = false; }

    // Leads the player to where the task can be done.
    engine::Task<> ExecuteGoTo();

private:
    void Construct(Needs needs) { needs(_objectResolver); }
    void AfterRead();

    std::string _taskText, _translationKey;
    bool _isGuaranteed = false;  // The task is shown whatever its appearance condition says.
    bool _isDependentOnPrevious = false;
    std::shared_ptr<Condition> _appearanceCondition, _completeCondition;
    std::shared_ptr<IBehaviour> _goToBehaviour;
    std::shared_ptr<IReward> _reward;
    bool _isClaimed = false;
    UID _dataId;

    Container* _objectResolver = nullptr;
    Ref<Task> _dependentTask;
    bool _isClaimedNow = false;
    Subscriptions _subscriptions;
};

}  // namespace game::Tasks

namespace game {

using TaskPtr = std::shared_ptr<Tasks::Task>;
using TaskList = std::vector<TaskPtr>;

// Links each dependent task to the one before it, and injects and initialises all of them.
void StartTasks(const TaskList& tasks, Container& container);

}  // namespace game
