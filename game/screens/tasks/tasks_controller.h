#pragma once
#include "game/screens/tasks/tasks_container.h"

namespace game {

class DatabaseManager;
class InputManager;
class RewardsManager;
class TasksManager;

// The controller carries out what the player asks of one task list: it claims tasks and milestones, and follows "go".
class TasksController : public Component {
    REFLECTED(TasksController, Component)
    static void Describe(Fields<TasksController>& fields);

public:
    void Initialize(std::shared_ptr<TasksConfig> config, TasksManager& manager);

    Task<> OnClaimTaskHandler(TaskPtr task);
    void OnGoToTaskHandler(const TaskPtr& task) { task->ExecuteGoTo().Forget(); }
    // Does nothing for a milestone that isn't reached, is claimed or being claimed, or belongs to an earlier list.
    Task<> ClaimProgressReward(MilestonePtr milestone);

protected:
    void OnEnable() override;

private:
    void Construct(Needs needs) {
        needs(_inventoryManager, _rewardsManager, _dataManager, _inputManager, _databaseManager);
    }
    // Marks the milestones that the points have newly reached, and returns whether there were any.
    bool CheckProgressRewards();
    // Returns whether the milestone was paid. It is claimed and saved then.
    Task<bool> TryPay(const MilestonePtr& milestone);

    bool _isAutoClaimProgressReward = false;  // A milestone is paid as soon as it is reached.
    Ref<TasksContainer> _tasksContainer;

    std::shared_ptr<TasksConfig> _tasksConfig;
    TasksManager* _tasksManager = nullptr;
    const InventoriesManager* _inventoryManager = nullptr;
    RewardsManager* _rewardsManager = nullptr;
    DataManager* _dataManager = nullptr;
    const InputManager* _inputManager = nullptr;
    DatabaseManager* _databaseManager = nullptr;
};

}  // namespace game
