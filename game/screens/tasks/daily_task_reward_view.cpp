/*
 * Shows one daily chest as a chain of awaited steps, from locked up to claimed. Refresh only
 * raises a request, and a single queue turns requests into runs of RefreshOnce, one after the
 * other, so two runs never overlap. Each run looks the task up by _offerId, listens for its
 * appearance and plays the steps that fit its flags. Slots depend on each other through the
 * manager's AnimationsBlockedByClaiming: the slot that replays a claim clears it, and an
 * accessible slot waits for that before it lights up.
 */
#include "game/screens/tasks/daily_task_reward_view.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/base/scope_guard.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/waits.h"
#include "engine/ui/image.h"
#include "game/core/attributes/tags.h"
#include "game/items/sprite_attributes.h"
#include "game/presentation/audio/audio_manager.h"
#include "game/progression/cases/cases_manager.h"
#include "game/screens/tasks/daily_reward_controller.h"
#include "game/tasks/daily_offers_manager.h"
#include "game/tasks/daily_reward.h"
#include "game/ui/framework/ui_manager.h"
#include "game/ui/loading/loading_screen.h"

namespace game {

using enum RewardState;

REGISTER(DailyTaskRewardView)
void DailyTaskRewardView::Describe(Fields<DailyTaskRewardView>& fields) {
    FIELDS(_rewardController, _caseIcon, _offerId, _rewardStates, _rewardGroupIndex);
}

void DailyTaskRewardView::AfterRead() {
    // Completed and NonCompleted are not required, as no path here shows them. Show uses a step
    // without checking it, so a state newly passed to Show belongs in this list.
    RequireSteps(_rewardStates, {Locked, NotAppeared, Appeared, Accessible, NowClaiming, Claimed});
}

void DailyTaskRewardView::Construct(Needs needs, Container& container) {
    needs(_dailyOffersManager, _casesManager);
    Inject(AllSteps(_rewardStates), container);
}

void DailyTaskRewardView::OnEnable() {
    AbstractDataView::OnEnable();
    Refresh();
}

void DailyTaskRewardView::Refresh() {
    _refreshRequested = true;
    if (!_refreshInProgress) RunRefreshQueue().Forget();
}

Task<> DailyTaskRewardView::RunRefreshQueue() {
    _refreshInProgress = true;
    // The guard resets the flag even if a refresh throws. Otherwise Refresh would take the queue
    // for running and never start it again.
    const ScopeGuard releaseQueue([this] { _refreshInProgress = false; });
    while (std::exchange(_refreshRequested, false)) co_await RefreshOnce();
}

Task<> DailyTaskRewardView::RefreshOnce() {
    // This comes before the early returns, so a slot that ends up locked or without a task no
    // longer reacts to the former one.
    _onAppeared.Unsubscribe();
    game::Initialize(AllSteps(_rewardStates), nullptr);
    const TaskList& tasks = _dailyOffersManager->Tasks();
    const auto found = std::ranges::find_if(tasks, [this](const TaskPtr& task) { return _offerId == task->Id(); });
    if (found == tasks.end()) co_return Log::Error("Task with id " + _offerId.ToText() + " not found");
    _task = *found;
    ShowCaseIcon();
    if (!_rewardController->IsRewardGroupUnlocked(_rewardGroupIndex)) co_return co_await Show(Locked);

    // The flags are read before SetClaimed and before the first wait, so the whole run works with
    // one snapshot.
    const bool isAppeared = _task->IsAppeared(), isClaimed = _task->IsClaimed(), isAccessible = _task->IsAccessible();
    _onAppeared = _task->OnAppeared.Subscribe([this](Tasks::Task&) { HandleAppeared(_task).Forget(); });
    _isReplayingClaim = _task->IsClaimedNow();
    const ScopeGuard endReplay([this] { _isReplayingClaim = false; });
    if (_isReplayingClaim) _task->SetClaimed();

    if (!isAppeared) co_return co_await Show(NotAppeared);
    co_await Show(Appeared);
    if (_isReplayingClaim) co_return co_await ReplayClaim(isAccessible);
    if (isClaimed) co_return co_await Show(Claimed);
    if (!isAccessible) co_return;

    // The next chest lights up only after the replay of the one before it.
    constexpr double Pause = 0.1;
    const auto isFree = [this] { return !_dailyOffersManager->AnimationsBlockedByClaiming; };
    // An unblocked chest lights up after 0.1 + 0.1 = 0.2 seconds, a blocked one about 0.1 seconds
    // after the block is lifted.
    co_await Seconds(Pause);
    if (!isFree()) co_await Until(isFree);
    co_await Seconds(Pause);
    co_await Show(Accessible);
}

void DailyTaskRewardView::ShowCaseIcon() {
    const auto* daily = Cast<DailyReward>(_task->Reward().get());
    if (!daily) return;
    // The slot's place among its siblings counts: with 3 rewards per group, the slot at index 1 in
    // group 1 gets stage 1 + 3 * 1 = 4.
    const int32_t stage = GetObject().GetSiblingIndex() + _dailyOffersManager->RewardsPerGroup() * _rewardGroupIndex;
    const auto* reward = Cast<CaseReward>(daily->GetRewardStaged(stage).get());
    if (!reward) return;
    const CaseData* data = _casesManager->GetCaseData(reward->CaseId());
    _caseIcon->SetSprite(data ? data->GetValue<StaticsTag, SmallIconAttribute>().Get() : nullptr);
}

Task<> DailyTaskRewardView::ReplayClaim(bool isAccessible) {
    constexpr double Pause = 0.5;
    if (isAccessible) co_await Show(Accessible);
    const auto isInView = [this] { return !_uiManager->ContainsUiElement<LoadingScreen>(); };
    if (!isInView()) co_await Until(isInView);
    co_await Seconds(Pause);
    co_await Show(NowClaiming);
    Legacy::AudioManager::Play("UI_LevelReward");
    // Accessible slots wait for this in RefreshOnce, so it has to be reached after the NowClaiming
    // step.
    _dailyOffersManager->AnimationsBlockedByClaiming = false;
}

// The task is passed by value, so the coroutine stays with it even if a refresh replaces _task
// during a step.
Task<> DailyTaskRewardView::HandleAppeared(TaskPtr task) {
    co_await Show(Appeared);
    if (task->IsAccessible()) co_await Show(Accessible);
    if (task->IsClaimed()) co_await Show(Claimed);
}

}  // namespace game
