/*
 * Fills the card of a task with its reward and passes button clicks on as events. Initialize hides
 * both reward areas and then opens the one that suits the reward, for items or for a case. The
 * card pays nothing itself: it raises OnTaskClaimed and afterwards looks at the task to learn
 * whether a listener has claimed it.
 */
#include "game/screens/tasks/task_container.h"

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/waits.h"
#include "game/core/attributes/tags.h"
#include "game/progression/cases/case_attributes.h"
#include "game/progression/cases/cases_manager.h"
#include "game/services/analytics/analytics_manager.h"

namespace game {

REGISTER(TaskContainer)
void TaskContainer::Describe(Fields<TaskContainer>& fields) {
    FIELDS(_taskItemRewardViews, _taskCaseRewardViews, _taskCaseRewardAmountViews, _itemReward, _caseReward);
    FIELDS(_taskClaimButton, _goToButton, _forceCompleteButton);
}

void TaskContainer::OnEnable() {
    BaseDataContainer::OnEnable();
    if (_taskClaimButton) OnClick(_taskClaimButton, &TaskContainer::HandleClaimButtonClick);
    if (_goToButton) OnClick(_goToButton, &TaskContainer::HandleGoToButtonClick);
    if (_forceCompleteButton) OnClick(_forceCompleteButton, &TaskContainer::ForceComplete);
}

void TaskContainer::Initialize(DataRef data, bool isGlobalTask) {
    // The overload without this flag leaves it as it was, so the new Initialize in ForceComplete
    // keeps it.
    _isGlobalTask = isGlobalTask;
    Initialize(std::move(data));
}

void TaskContainer::Initialize(DataRef data) {
    BaseDataContainer::Initialize(data);
    const TaskPtr task = data.Share<Tasks::Task>();
    // Data that is no task leaves _task and the shown reward untouched.
    if (!task) return;
    _task = task;
    _itemReward->SetActive(false);
    _caseReward->SetActive(false);

    const std::shared_ptr<IReward>& reward = task->Reward();
    if (const auto* complex = Cast<ComplexReward>(reward.get())) {
        _itemReward->SetActive(true);
        // Only the item parts reach the views; a case inside a complex reward is passed over.
        for (const auto& view : _taskItemRewardViews)
            for (const auto& part : complex->Rewards())
                if (Cast<ItemReward>(part.get())) view->Initialize(part);
    } else if (const auto lootCase = Cast<CaseReward>(reward)) {
        ShowCase(lootCase);
    } else if (Cast<ItemReward>(reward.get())) {
        _itemReward->SetActive(true);
        for (const auto& view : _taskItemRewardViews) view->Initialize(reward);
    }
}

void TaskContainer::ShowCase(const std::shared_ptr<CaseReward>& reward) {
    _caseReward->SetActive(true);
    CaseData* caseData = _casesManager->GetCaseData(reward->CaseId());
    for (const auto& view : _taskCaseRewardViews) view->Initialize(caseData);
    // The amount views get the case data only if it carries a card amount. Without that attribute,
    // or without any case data, they get the reward instead.
    const bool hasCardAmount = caseData && caseData->GetAttribute<StaticsTag, MaxCardsAmountAttribute>();
    for (const auto& view : _taskCaseRewardAmountViews)
        view->Initialize(hasCardAmount ? DataRef(caseData) : DataRef(reward));
}

void TaskContainer::HandleClaimButtonClick() {
    const TaskPtr task = LastData().Share<Tasks::Task>();
    if (!task) return;
    // The earlier state is kept so that only the click that achieves the claim is reported. On the
    // first click it is false and the task is claimed after Raise, so the event is sent; on a
    // second click it is already true. A listener has to claim during Raise to be noticed here.
    const bool wasClaimed = task->IsClaimed();
    OnTaskClaimed.Raise(task);
    if (!_isGlobalTask || wasClaimed || !task->IsClaimed()) return;
    using enum AnalyticsProvider;
    _analyticsManager->SendCustomEvent("Global Task Completed",
                                       {{"task id", task->Id().ToText()}, {"task name", task->Id().Name()}}, "custom",
                                       {Kelvara, Partner1, Partner2, Partner3});
}

void TaskContainer::HandleGoToButtonClick() {
    if (const TaskPtr task = LastData().Share<Tasks::Task>()) OnGoTo.Raise(task);
}

Task<> TaskContainer::ForceComplete() {
    if (!_task) co_return;
    _task->CompleteCondition()->ForceComplete();
    co_await NextFrame();
    // _task is read again after the wait, so if the card was given another task in that frame, it
    // shows that one.
    Initialize(_task);
}

}  // namespace game
