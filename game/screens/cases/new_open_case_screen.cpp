/*
 * Starts the steps that fit a case and, on closing, animates the currency it gave.
 * FirstCaseInQueue picks one of two controllers, and NoOpenCase picks the special or the normal
 * list in it. GetController and InitializeSteps both read the stored status, so that status
 * decides which steps a call reaches.
 */
#include "game/screens/cases/new_open_case_screen.h"

#include "engine/base/register.h"
#include "game/core/ids/constants.h"
#include "game/items/counters/currency_animations_controller.h"
#include "game/progression/levels/progress_manager.h"
#include "game/services/scene_data/data_manager.h"
#include "game/ui/behaviours/behaviours_controller.h"

namespace game {

REGISTER(NewOpenCaseScreen)
void NewOpenCaseScreen::Describe(Fields<NewOpenCaseScreen>& fields) {
    FIELDS(_behavioursController, _reopenBehavioursController);
}

void NewOpenCaseScreen::Initialize(const CaseRewardStatus& rewardStatus) {
    // Hiding the screen doesn't stop a run. One that is still waiting ends here, or it would answer this case's taps.
    if (std::exchange(_hasRun, true)) InitializeSteps(nullptr);
    // Replaced only after the call with null above, which must still reach the controller and list
    // of the previous case. The old status is what selects them.
    _rewardStatus = rewardStatus;
    InitializeSteps(Make<CaseRewardStatus>(_rewardStatus));
    if (_rewardStatus.NoOpenCase)
        GetController().ExecuteSpecial();
    else
        GetController().Execute();
}

BehavioursController& NewOpenCaseScreen::GetController() const {
    return _rewardStatus.FirstCaseInQueue ? *_behavioursController : *_reopenBehavioursController;
}

void NewOpenCaseScreen::InitializeSteps(DataRef data) const {
    if (_rewardStatus.NoOpenCase)
        GetController().InitializeSpecial(std::move(data));
    else
        GetController().Initialize(std::move(data));
}

void NewOpenCaseScreen::OnDisable() {
    AbstractScreen::OnDisable();
    // Goes through the rewards as they came, without merging them: coins of 50 and of 30 ask for
    // two animations.
    for (const auto& reward : _rewardStatus.Rewards)
        if (const auto* items = Cast<ItemReward>(reward.get())) AnimateCurrency(*items);
}

void NewOpenCaseScreen::AnimateCurrency(const ItemReward& reward) {
    const int32_t itemId = reward.ItemId().Id();
    if (itemId != Constants::SoftCurrencyId && itemId != Constants::HardCurrencyId) return;
    auto* animations = _dataManager->GetData<CurrencyAnimationsController>(CurrencyAnimationsController::DataID);
    // The rewards have been granted before, so returning here leaves out only the effect.
    if (!animations || reward.Amount() == 0) return;
    const ProggresInfo progress{_progressManager->CurrentExp(), _progressManager->CurrentLevel(),
                                _progressManager->MaxExp()};
    animations->Animate(itemId, reward.Amount(), GetTransform(), progress, false);
}

}  // namespace game
