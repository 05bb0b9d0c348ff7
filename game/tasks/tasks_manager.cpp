/*
 * Loads or deals a task list, saves it as progress comes in, pays for finished tasks and starts
 * over when a reset is due. The current list lives in _actualTasksConfig, which changes only
 * through ReplaceConfig. After the list or its tasks change, StartActiveTasks has to run again, so
 * that the subscriptions belong to the tasks now in play. A reset pays the old list's milestones
 * before it takes the points away and saves the new list. The daily manager adds a restart of the
 * playtime count to this.
 */
#include "game/tasks/tasks_manager.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/tasks/waits.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/items/rewards/rewards_manager.h"
#include "game/progression/playtime_manager.h"
#include "game/services/saves/database_manager.h"
#include "game/shop/offers/offers_manager.h"
#include "game/tasks/fly_reward_items.h"

namespace game {

REGISTER(TasksManager)
REGISTER(DailyTasksManager)
REGISTER(MainTasksManager)

// ---- loading and dealing

void TasksManager::ValidateTasksConfigCreation() {
    if (!_actualTasksConfig) SetTasksConfig(false);
    // This serves a list that was loaded earlier and has come due since.
    if (_actualTasksConfig->IsResetDue()) SetTasksConfig(false);
}

void TasksManager::SetTasksConfig(bool forceReset) {
    ReplaceConfig(_databaseManager->Find<TasksConfig>(DatabaseKey()));
    // The rule must be taken over before IsResetDue is asked, since NextResetTime depends on it.
    if (_actualTasksConfig) _actualTasksConfig->TakeResetRule(*_baseTasksConfig);
    if (!_actualTasksConfig || forceReset || _actualTasksConfig->IsResetDue()) CreateNewTasksConfig();

    const TaskSequense* sequence = _actualTasksConfig->TasksSequense();
    // A saved record may lack a sequence, a task list or a start time. Such a record can't be
    // played on, so it is replaced even when it is not due.
    if (!sequence || !sequence->HasActiveList() || _actualTasksConfig->StartDateTime() == DateTime())
        CreateNewTasksConfig();
    StartActiveTasks();
}

void TasksManager::ReplaceConfig(std::shared_ptr<TasksConfig> config) {
    // The handlers go before the tasks are disposed, so that none of them saves or raises an event
    // on behalf of a list that is being discarded.
    _taskSubscriptions = {};
    if (_actualTasksConfig)
        for (const TaskPtr& task : _actualTasksConfig->ActiveTasks()) task->Dispose();
    _actualTasksConfig = std::move(config);
}

void TasksManager::CreateNewTasksConfig() {
    // This comes first because it needs both the old copy and the points, and the steps below
    // replace the one and spend the other.
    GrantUnclaimedProgressRewards();

    const TaskSequense* previous = _actualTasksConfig ? _actualTasksConfig->TasksSequense() : nullptr;
    // The new copy is built before ReplaceConfig lets go of the old one, so the previous id can
    // still be read here. Without a previous sequence the first one is dealt.
    ReplaceConfig(Make<TasksConfig>(*_baseTasksConfig, previous ? std::optional(previous->ID()) : std::nullopt));

    const int32_t pointsId = _actualTasksConfig->ExpId();
    const int32_t points = _inventoriesManager->GetItemAmount(pointsId);
    // The price is the player's whole balance, so that points earned on the old list don't count
    // towards the new milestones.
    _offersManager->TryPurchase(Make<ItemPrice>(pointsId, points, "tasks_manager_create_new_tasks_config")).Forget();

    // Until now the copy carries the asset's start time. The real one must be set before the save,
    // because the next load judges the reset by it.
    _actualTasksConfig->SetStartDate(Clock::Current().GetLocalNow());
    DropHiddenTasks();
    SaveToDatabase();
}

void TasksManager::GrantUnclaimedProgressRewards() {
    if (!_actualTasksConfig) return;
    const int32_t points = _inventoriesManager->GetItemAmount(_actualTasksConfig->ExpId());
    auto pending = _actualTasksConfig->GetSortedMilestones();
    // With 120 points and milestones at 50 (claimed), 100 and 150, only 100 remains. The one at
    // 150 would stay too if it had been marked completed. A reserved milestone is left out because
    // its reward is already being granted.
    std::erase_if(pending, [&](const auto& entry) {
        const auto& [threshold, milestone] = entry;
        return !milestone->Reward() || milestone->IsClaimed() || milestone->IsReserved ||
               !(milestone->IsCompleted() || threshold <= points);
    });
    if (pending.empty()) return;

    if (_databaseManager->IsWriteBatchOpen())
        Log::Warning("[SupportDiagnostics] Save batch is busy, unclaimed task rewards are granted without batch");
    _databaseManager->ProvideTogether([&] {
        for (const auto& [threshold, milestone] : pending) {
            const Task<bool> grant = _rewardsManager->TryReceive(milestone->Reward(), InventoryRewardSource());
            // Only a grant that has already finished can be checked here. One that is still
            // running is not waited for.
            if (grant.IsDone() && (grant.HasFailed() || !grant.GetResult()))
                Log::Error(
                    Format("[SupportDiagnostics] Unclaimed task reward was not received on reset; "
                           "key={0}; exp={1}",
                           DatabaseKey(), threshold));
            milestone->SetCompleted();
            milestone->SetClaimed();
            Log::Info(
                Format("[SupportDiagnostics] Unclaimed task reward granted on reset; key={0}; "
                       "exp={1}; playerExp={2}",
                       DatabaseKey(), threshold, points));
        }
        // The old copy is written with its claimed marks before the new list takes over the same
        // key, so a game that stops in between doesn't find these milestones unpaid.
        _databaseManager->ProvideImmediatly(DatabaseKey(), _actualTasksConfig);
    });
}

void TasksManager::UpdateTasksConfig() {
    if (!_actualTasksConfig) return;
    const auto& authored = _baseTasksConfig->TaskSequenses();
    if (TaskSequense* sequence = _actualTasksConfig->TasksSequense(); sequence && !authored.empty())
        sequence->Refill(*authored.front());
    // Refill looks only at ids, so it may bring in tasks whose appearance condition does not hold.
    // They are dropped before the save.
    DropHiddenTasks();
    SaveToDatabase();
    StartActiveTasks();
}

void TasksManager::DropHiddenTasks() {
    TaskSequense* sequence = _actualTasksConfig->TasksSequense();
    if (!sequence) return;
    sequence->Drop([this](Tasks::Task& task) {
        Condition* appearance = task.AppearanceCondition().get();
        if (!appearance) return false;
        // The condition needs its services before it can be evaluated. A task without a condition
        // always stays.
        _objectResolver->Inject(*appearance);
        return !appearance->IsSatisfying();
    });
}

void TasksManager::StartActiveTasks() {
    // Tasks that stayed in the list through a refill would otherwise have two sets of handlers and
    // save twice for each change.
    _taskSubscriptions = {};
    StartTasks(_actualTasksConfig->ActiveTasks(), *_objectResolver);
    for (const TaskPtr& task : _actualTasksConfig->ActiveTasks()) {
        // The event passes a plain reference, so the handler captures the shared pointer that
        // OnTaskChanged needs.
        _taskSubscriptions.Add(task->OnProgressChanged.Subscribe([this, task](Tasks::Task&, int32_t) {
            SaveToDatabase();
            OnTaskChanged.Raise(task);
        }));
        _taskSubscriptions.Add(task->OnMemberCounted.Subscribe([this] { SaveToDatabase(); }));
        _taskSubscriptions.Add(task->OnSatisfied.Subscribe([this, task](Tasks::Task&) {
            SaveToDatabase();
            OnTaskSatisfied.Raise(task);
        }));
    }
}

// ---- claiming

bool TasksManager::TryClaimTask(const TaskPtr& task) {
    // Tasks are compared by pointer. A task that a screen still holds from before a reset is
    // refused, even if the new list has one with the same id.
    if (!_actualTasksConfig || std::ranges::count(_actualTasksConfig->ActiveTasks(), task) == 0) return false;
    if (!task->CanBeClaimed()) return false;
    // The reward and the claimed mark belong to one group of writes, so that a save doesn't hold
    // one without the other.
    _databaseManager->ProvideTogether([&] {
        _rewardsManager->TryReceive(task->Reward(), InventoryRewardSource()).Forget();
        FlyRewardItems(task->Reward().get(), *_dataManager, *_inputManager);
        // The task is claimed before the event and the save, so listeners and the record both see
        // it as claimed.
        task->Claim();
        OnTaskClaimed.Raise(task);
        SaveToDatabase();
    });
    return true;
}

void TasksManager::SaveToDatabase() const {
    if (_actualTasksConfig) _databaseManager->ProvideByQueue(DatabaseKey(), _actualTasksConfig);
}

// ---- DailyTasksManager

void DailyTasksManager::CreateNewTasksConfig() {
    TasksManager::CreateNewTasksConfig();
    BeginDay().Forget();
}

Task<> DailyTasksManager::BeginDay() {
    // The new list doesn't wait for playtime; only the reset of the count and the event do. The
    // event comes last, so its listeners find the count already reset.
    if (!_playtimeManager->IsEnabled()) co_await Until([this] { return _playtimeManager->IsEnabled(); });
    _playtimeManager->ResetSecondsPlayed();
    OnDailyTaskConfigCreated.Raise();
}

}  // namespace game
