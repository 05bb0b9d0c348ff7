#pragma once
// A tasks manager keeps one task list, counts its progress and saves it. The daily list is dealt anew every day, and the
// main list is refilled as the player claims its tasks.
//
// The managers do nothing at the start of the game. A list is loaded, and begins to count, when a part of the menu first
// calls ValidateTasksConfigCreation.
#include "engine/scene/container.h"
#include "game/tasks/tasks_config.h"

namespace game {

class DatabaseManager;
class DataManager;
class InputManager;
class InventoriesManager;
class OffersManager;
class PlaytimeManager;
class RewardsManager;

class TasksManager : public Object, public IDisposable {
    REFLECTED(TasksManager, Object, IDisposable)
public:
    Event<> OnRewardClaim{Failures::Logged};  // The player has taken the reward of a task or a milestone.
    Event<const TaskPtr&> OnTaskClaimed{Failures::Logged};
    Event<const TaskPtr&> OnTaskSatisfied{Failures::Logged};
    Event<const TaskPtr&> OnTaskChanged{Failures::Logged};  // Its progress has changed.

    // The current copy of the list. It is none until it has been loaded, and another object after each reset.
    const std::shared_ptr<TasksConfig>& ActualTasksConfig() const { return _actualTasksConfig; }

    // Loads the list when there is none yet, and replaces it when its reset is due.
    void ValidateTasksConfigCreation();
    // Reads the saved list, and deals a new one when that is missing, due or outdated, or when the reset is forced.
    void SetTasksConfig(bool forceReset);
    // Replaces the claimed tasks with the next ones of the first sequence.
    void UpdateTasksConfig();

    // Pays a task that is done. It returns false for one that is not done, is claimed, or has left the list.
    bool TryClaimTask(const TaskPtr& task);
    // The task screen calls it after the player has taken a reward.
    void GetReward() const { OnRewardClaim.Raise(); }
    void SaveToDatabase() const;

    void Dispose() override { _taskSubscriptions = {}; }

protected:
    virtual std::string_view DatabaseKey() const = 0;
    // Pays the milestones that the old copy has reached, takes the task points away and deals the next sequence.
    virtual void CreateNewTasksConfig();

private:
    void Construct(Needs needs) {
        needs(_baseTasksConfig, _databaseManager, _objectResolver, _dataManager, _rewardsManager, _inventoriesManager,
              _offersManager, _inputManager);
    }
    void ReplaceConfig(std::shared_ptr<TasksConfig> config);
    void GrantUnclaimedProgressRewards();
    void DropHiddenTasks();
    void StartActiveTasks();

    const TasksConfig* _baseTasksConfig = nullptr;  // the asset
    DatabaseManager* _databaseManager = nullptr;
    Container* _objectResolver = nullptr;
    DataManager* _dataManager = nullptr;
    RewardsManager* _rewardsManager = nullptr;
    const InventoriesManager* _inventoriesManager = nullptr;
    OffersManager* _offersManager = nullptr;
    const InputManager* _inputManager = nullptr;

    std::shared_ptr<TasksConfig> _actualTasksConfig;
    Subscriptions _taskSubscriptions;
};

class DailyTasksManager : public TasksManager {
    REFLECTED(DailyTasksManager, TasksManager)
public:
    Event<> OnDailyTaskConfigCreated{Failures::Logged};

protected:
    std::string_view DatabaseKey() const override { return "DailyTasks"; }
    void CreateNewTasksConfig() override;

private:
    void Construct(Needs needs) { needs(_playtimeManager); }
    Task<> BeginDay();

    PlaytimeManager* _playtimeManager = nullptr;
};

class MainTasksManager : public TasksManager {
    REFLECTED(MainTasksManager, TasksManager)
protected:
    std::string_view DatabaseKey() const override { return "MainTasks"; }
};

}  // namespace game
