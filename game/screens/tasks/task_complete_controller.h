#pragma once
#include "engine/scene/component.h"
#include "game/items/counters/currency_animation.h"
#include "game/tasks/task.h"

namespace game {

class DailyTasksManager;
class DataManager;
class InventoriesManager;
class MainTasksManager;
class TasksManager;

// The controller shows a badge while a watched list has a task or a milestone to claim. Enabling it also loads both
// lists, so the tasks count from the moment at which the player first sees their button.
class TaskCompleteController : public Component {
    REFLECTED(TaskCompleteController, Component)
    static void Describe(Fields<TaskCompleteController>& fields);

public:
    void UpdateTask();
    // These suit events that pass something, which the badge doesn't need.
    void UpdateTasks(const TaskPtr&) { UpdateTask(); }
    void UpdateReward(int32_t) { UpdateTask(); }
    void OnCurrencyAnimationComplete(const std::optional<ProggresInfo>&) { UpdateTask(); }

    bool HasNotification(const TasksManager& manager) const {
        return HasUnclaimedTask(manager) || HasUnclaimedReward(manager);
    }

protected:
    void OnEnable() override;
    void OnDisable() override { ShowBadge(false); }

private:
    void Construct(Needs needs) { needs(_dailyTasksManager, _mainTasksManager, _inventoriesManager, _dataManager); }
    void Watch(const TasksManager& manager);
    Task<> UpdateNextFrame();
    static bool HasUnclaimedTask(const TasksManager& manager);
    bool HasUnclaimedReward(const TasksManager& manager) const;
    void ShowBadge(bool isShown);

    std::vector<Ref<SceneObject>> _completeInfo;
    bool _daily = false, _global = false;  // These say which lists the badge watches.

    DailyTasksManager* _dailyTasksManager = nullptr;
    MainTasksManager* _mainTasksManager = nullptr;
    const InventoriesManager* _inventoriesManager = nullptr;
    DataManager* _dataManager = nullptr;
};

}  // namespace game
