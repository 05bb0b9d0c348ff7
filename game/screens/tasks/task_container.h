#pragma once
#include "game/tasks/task.h"
#include "game/ui/buttons/button.h"
#include "game/ui/framework/data_view.h"

namespace game {

class AnalyticsManager;
class CaseReward;
class CasesManager;

// The card of one task. It shows the task and its reward, and reports the clicks of its buttons to its list.
class TaskContainer : public BaseDataContainer {
    REFLECTED(TaskContainer, BaseDataContainer)
    static void Describe(Fields<TaskContainer>& fields);

public:
    Event<const TaskPtr&> OnTaskClaimed;  // The player asks for the reward.
    Event<const TaskPtr&> OnGoTo;

    void Initialize(DataRef data) override;
    // The card of a main task also reports its claim to the analytics.
    void Initialize(DataRef data, bool isGlobalTask);

protected:
    void OnEnable() override;
    virtual void HandleClaimButtonClick();
    virtual void HandleGoToButtonClick();
    virtual Task<> ForceComplete();

private:
    using Views = std::vector<Ref<AbstractDataView>>;

    void Construct(Needs needs) { needs(_casesManager, _analyticsManager); }
    void ShowCase(const std::shared_ptr<CaseReward>& reward);

    Views _taskItemRewardViews, _taskCaseRewardViews, _taskCaseRewardAmountViews;
    Ref<SceneObject> _itemReward, _caseReward;
    // Each button is optional. The last one is for developers.
    Ref<Button> _taskClaimButton, _goToButton, _forceCompleteButton;

    TaskPtr _task;
    bool _isGlobalTask = false;
    const CasesManager* _casesManager = nullptr;
    AnalyticsManager* _analyticsManager = nullptr;
};

}  // namespace game
