#pragma once
#include "game/progression/cases/cases_config.h"
#include "game/ui/framework/ui_element.h"

namespace game {

class BehavioursController;
class ProgressManager;

// Plays the opening of one case, whose rewards have been granted already. The screen only chooses a list of steps; the
// lists are in content/screens/cases/open_case.json. When it closes, the case's coins and gems fly to their counters.
class NewOpenCaseScreen : public AbstractScreen {
    REFLECTED(NewOpenCaseScreen, AbstractScreen)
    static void Describe(Fields<NewOpenCaseScreen>& fields);

public:
    // Starts the steps and returns at once. The last of them hides the screen.
    void Initialize(const CaseRewardStatus& rewardStatus);

protected:
    void OnDisable() override;

private:
    void Construct(Needs needs) { needs(_progressManager); }
    BehavioursController& GetController() const;
    void InitializeSteps(DataRef data) const;
    void AnimateCurrency(const ItemReward& reward);

    Ref<BehavioursController> _behavioursController;        // for the first case of a row
    Ref<BehavioursController> _reopenBehavioursController;  // for those that follow it

    CaseRewardStatus _rewardStatus;
    bool _hasRun = false;
    const ProgressManager* _progressManager = nullptr;
};

}  // namespace game
