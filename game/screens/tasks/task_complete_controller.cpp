/*
 * Lights a badge while the daily list, the main list or either of them holds something to claim.
 * Enabling first gets both lists ready, then subscribes to their events and to finished currency
 * animations, and checks for the first time a frame later. Each of these events leads to the same
 * full check of the managers and the inventory, so no handler depends on what another one did.
 */
#include "game/screens/tasks/task_complete_controller.h"

#include <algorithm>

#include "engine/base/register.h"
#include "engine/tasks/waits.h"
#include "game/items/counters/currency_animations_controller.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/services/scene_data/data_manager.h"
#include "game/tasks/tasks_manager.h"

namespace game {

REGISTER(TaskCompleteController)
void TaskCompleteController::Describe(Fields<TaskCompleteController>& fields) {
    FIELDS(_completeInfo, _daily, _global);
}

void TaskCompleteController::OnEnable() {
    // Both lists are prepared before the subscriptions, so events raised by these calls don't
    // reach the badge. The check in UpdateNextFrame covers their outcome.
    _dailyTasksManager->ValidateTasksConfigCreation();
    _mainTasksManager->ValidateTasksConfigCreation();
    _mainTasksManager->UpdateTasksConfig();
    Watch(*_dailyTasksManager);
    Watch(*_mainTasksManager);
    WhileEnabled(_dailyTasksManager->OnDailyTaskConfigCreated.Subscribe([this] { UpdateTask(); }));
    if (auto* animations = _dataManager->GetData<CurrencyAnimationsController>(CurrencyAnimationsController::DataID))
        WhileEnabled(
            animations->CompleteAction.Subscribe([this](const auto& info) { OnCurrencyAnimationComplete(info); }));
    UpdateNextFrame().Forget();
}

void TaskCompleteController::Watch(const TasksManager& manager) {
    for (const auto* event : {&manager.OnTaskChanged, &manager.OnTaskClaimed, &manager.OnTaskSatisfied})
        WhileEnabled(event->Subscribe([this](const TaskPtr& task) { UpdateTasks(task); }));
    // A milestone that pays only a case sends no icons, whose landing would put the badge out.
    WhileEnabled(manager.OnRewardClaim.Subscribe([this] { UpdateTask(); }));
}

Task<> TaskCompleteController::UpdateNextFrame() {
    // The token ends the wait on disabling. Otherwise the check could light the badge again after
    // OnDisable has put it out.
    co_await NextFrame(UntilDisabled());
    UpdateTask();
}

void TaskCompleteController::UpdateTask() {
    ShowBadge((_daily && HasNotification(*_dailyTasksManager)) || (_global && HasNotification(*_mainTasksManager)));
}

bool TaskCompleteController::HasUnclaimedTask(const TasksManager& manager) {
    const auto& config = manager.ActualTasksConfig();
    return config && std::ranges::any_of(config->ActiveTasks(), &Tasks::Task::CanBeClaimed);
}

bool TaskCompleteController::HasUnclaimedReward(const TasksManager& manager) const {
    const auto& config = manager.ActualTasksConfig();
    if (!config) return false;
    const int32_t points = _inventoriesManager->GetItemAmount(config->ExpId());
    // Enough points count even if the milestone isn't marked as completed yet. With 50 points, an
    // unclaimed milestone at 50 lights the badge, while one at 60 does so only if it is marked.
    return std::ranges::any_of(config->DailyTasksRewards(), [points](const auto& entry) {
        return !entry.value->IsClaimed() && (entry.value->IsCompleted() || entry.key <= points);
    });
}

void TaskCompleteController::ShowBadge(bool isShown) {
    for (const auto& badge : _completeInfo) badge->SetActive(isShown);
}

}  // namespace game
