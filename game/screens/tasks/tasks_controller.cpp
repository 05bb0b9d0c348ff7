/*
 * Carries out claims for one task list and keeps the container in step with the result. Events of
 * the container lead to a handler, the handler asks the manager or pays a milestone, and the
 * container is then initialized again with the same config. Milestones go through two stages:
 * CheckProgressRewards marks them completed when the points suffice, and Pay marks them claimed
 * once the reward has been received. Initialize must come before a claim, since it sets the config
 * and the manager that the handlers use.
 */
#include "game/screens/tasks/tasks_controller.h"

#include <algorithm>

#include "engine/base/register.h"
#include "engine/base/scope_guard.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/items/rewards/rewards_manager.h"
#include "game/services/saves/database_manager.h"
#include "game/tasks/fly_reward_items.h"
#include "game/tasks/tasks_manager.h"

namespace game {

namespace {

// The payment belongs to the manager and not to the screen, so it runs to its end when the screen goes.
Task<bool> Pay(TasksManager& manager, RewardsManager& rewards, MilestonePtr milestone) {
    // The mark is set before the first wait, so ClaimProgressReward turns away a second request
    // while this one runs. The guard removes it on each way out, so a failed payment can be tried
    // again.
    milestone->IsReserved = true;
    const ScopeGuard release([&] { milestone->IsReserved = false; });
    // Asking first keeps a reward from being paid in part, and then again at the next try.
    if (!co_await rewards.CanReceive(milestone->Reward(), InventoryRewardSource())) co_return false;
    if (!co_await rewards.TryReceive(milestone->Reward(), InventoryRewardSource())) co_return false;
    // The milestone counts as claimed only after the reward has been received, and the save
    // follows so that it includes the claim.
    milestone->SetClaimed();
    manager.SaveToDatabase();
    co_return true;
}

}  // namespace

REGISTER(TasksController)
void TasksController::Describe(Fields<TasksController>& fields) { FIELDS(_isAutoClaimProgressReward, _tasksContainer); }

void TasksController::OnEnable() {
    WhileEnabled(
        _tasksContainer->OnTaskClaimed.Subscribe([this](const TaskPtr& task) { OnClaimTaskHandler(task).Forget(); }));
    WhileEnabled(_tasksContainer->OnGoTo.Subscribe([this](const TaskPtr& task) { OnGoToTaskHandler(task); }));
    WhileEnabled(_tasksContainer->OnRewardClaimed.Subscribe(
        [this](const MilestonePtr& milestone) { ClaimProgressReward(milestone).Forget(); }));
}

void TasksController::Initialize(std::shared_ptr<TasksConfig> config, TasksManager& manager) {
    _tasksConfig = std::move(config);
    _tasksManager = &manager;
    // The manager isn't known before this call, so this subscription can't be made in OnEnable
    // with the others. TabController calls Initialize at each of its openings.
    WhileEnabled(
        manager.OnTaskSatisfied.Subscribe([this](const TaskPtr&) { _tasksContainer->Initialize(_tasksConfig); }));
    _tasksContainer->Initialize(_tasksConfig);
    // No icons fly at an opening, so nothing else would show a milestone that is found to be reached now.
    if (CheckProgressRewards()) _tasksContainer->Initialize(_tasksConfig);
}

Task<> TasksController::OnClaimTaskHandler(TaskPtr task) {
    if (!_tasksManager->TryClaimTask(task)) co_return;
    _tasksManager->SaveToDatabase();
    _tasksManager->GetReward();
    CheckProgressRewards();
    co_await _tasksContainer->PlayClaimAnimation(task);
    // The screen may have closed during the animation, and then the list isn't filled again.
    if (IsActiveAndEnabled()) _tasksContainer->Initialize(_tasksConfig);
}

bool TasksController::CheckProgressRewards() {
    bool isAnyReached = false;
    const int32_t points = _inventoryManager->GetItemAmount(_tasksConfig->ExpId());
    for (const auto& [threshold, milestone] : _tasksConfig->DailyTasksRewards()) {
        // A threshold equal to the points is reached: 100 points mark 50 and 100 but not 150.
        // Milestones completed earlier are skipped, so the result tells only of new ones.
        if (milestone->IsCompleted() || threshold > points) continue;
        milestone->SetCompleted();
        // The payment isn't awaited. The save below records that the milestone is completed, and
        // Pay saves again once it is claimed.
        if (_isAutoClaimProgressReward) TryPay(milestone).Forget();
        _tasksManager->SaveToDatabase();
        isAnyReached = true;
    }
    return isAnyReached;
}

Task<> TasksController::ClaimProgressReward(MilestonePtr milestone) {
    // The list is taken from the manager and not from _tasksConfig, which may be out of date after
    // a reset.
    const auto& current = _tasksManager->ActualTasksConfig()->DailyTasksRewards();
    if (std::ranges::count(current, milestone, &TasksConfig::Milestones::Entry::value) == 0) co_return;
    if (!milestone->IsCompleted() || milestone->IsClaimed() || milestone->IsReserved) co_return;
    if (!co_await TryPay(milestone)) co_return;
    FlyRewardItems(milestone->Reward().get(), *_dataManager, *_inputManager);
    if (IsActiveAndEnabled()) _tasksContainer->Initialize(_tasksConfig);
    _tasksManager->GetReward();
}

Task<bool> TasksController::TryPay(const MilestonePtr& milestone) {
    std::optional<Task<bool>> payment;
    // The payment is created inside the callback and read right after, so the callback must have
    // run by the time ProvideTogether returns.
    _databaseManager->ProvideTogether([&] { payment = Pay(*_tasksManager, *_rewardsManager, milestone); });
    return std::move(*payment);
}

}  // namespace game
