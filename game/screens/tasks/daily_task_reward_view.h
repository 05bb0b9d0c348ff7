#pragma once
#include "game/screens/tasks/state_steps.h"
#include "game/tasks/task.h"
#include "game/ui/framework/data_view.h"

namespace engine {
class Image;
}

namespace game {

class CasesManager;
class DailyOffersConfig;
class DailyOffersManager;
class DailyRewardController;

// The slot of one daily chest. It takes no data: Refresh looks its task up and shows the task's state.
class DailyTaskRewardView : public AbstractDataView {
    REFLECTED(DailyTaskRewardView, AbstractDataView)
    static void Describe(Fields<DailyTaskRewardView>& fields);

public:
    DataRef LastData() const override { return nullptr; }
    void Initialize(DataRef) override {}

    // Any number of calls during a running refresh cause one more refresh after it.
    void Refresh();
    bool IsReplayingClaim() const { return _isReplayingClaim; }

protected:
    void OnEnable() override;

private:
    void AfterRead();
    void Construct(Needs needs, Container& container);
    Task<> RunRefreshQueue();
    Task<> RefreshOnce();
    void ShowCaseIcon();
    Task<> ReplayClaim(bool isAccessible);
    Task<> HandleAppeared(TaskPtr task);
    Task<> Show(RewardState state) { return _rewardStates[state]->Execute(); }

    Ref<DailyRewardController> _rewardController;
    Ref<Image> _caseIcon;
    UIDRef<DailyOffersConfig> _offerId;
    StateSteps<RewardState> _rewardStates;
    int32_t _rewardGroupIndex = 0;

    TaskPtr _task;
    Subscription _onAppeared;
    bool _refreshInProgress = false, _refreshRequested = false;
    bool _isReplayingClaim = false;
    DailyOffersManager* _dailyOffersManager = nullptr;
    const CasesManager* _casesManager = nullptr;
};

}  // namespace game
