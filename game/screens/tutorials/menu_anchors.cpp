/*
 * Holds tutorial steps that depend on other parts of the menu. Three of them complete when
 * something outside the step happens: an unlock popup closes, the popup queue lets the tutorial
 * through, or a reward is selected. The two that wait do so in coroutines started by Activate with
 * the UntilDisabled token, and the third uses an event. The last step only refreshes a shop panel
 * when it ends.
 */
#include "game/screens/tutorials/menu_anchors.h"

#include "engine/base/clock.h"
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/tasks/waits.h"
#include "game/screens/shell/button_unlock_screen.h"
#include "game/screens/shell/popups/popups_controller.h"
#include "game/screens/shop/black_market/black_market_screen.h"
#include "game/screens/shop/shop_panels.h"
#include "game/services/scene_data/data_manager.h"
#include "game/ui/framework/ui_manager.h"

namespace game {

REGISTER(TutorialStepWaitingAnchor)
void TutorialStepWaitingAnchor::Describe(Fields<TutorialStepWaitingAnchor>& fields) { FIELDS(_buttonKey); }

void TutorialStepWaitingAnchor::Activate() {
    TutorialStepAnchor::Activate();
    ShowUnlock(UntilDisabled()).Forget();
}

Task<> TutorialStepWaitingAnchor::ShowUnlock(CancelToken token) {
    _buttonUnlockScreen = co_await _uiManager->ShowUiElement<ButtonUnlockScreen>(UiLayers::Popups);
    if (!_buttonUnlockScreen) throw std::runtime_error("The unlock popup could not be shown.");
    _buttonUnlockScreen->ShowScreen(_buttonKey);
    // The wait below takes an inactive popup for a closed one. The extra frame gives the popup
    // time to become active first.
    co_await NextFrame(token);
    co_await Until([this] { return !_buttonUnlockScreen || !_buttonUnlockScreen->GetObject().IsActive(); }, token);
    Complete();
}

bool TutorialStepWaitingAnchor::IsSeenByPlayer() const {
    // The popup is looked up in the UI manager and not in _buttonUnlockScreen, which stays unset
    // until ShowUiElement has finished.
    const auto* popup = _uiManager->GetUiElement<ButtonUnlockScreen>();
    return popup && popup->GetObject().IsActive();
}

REGISTER(TutorialStepWaitingPopups)

void TutorialStepWaitingPopups::Activate() {
    TutorialStepAnchor::Activate();
    WaitForPopups(UntilDisabled()).Forget();
}

Task<> TutorialStepWaitingPopups::WaitForPopups(CancelToken token) {
    // The controller is looked up at each check, so it may appear later. Until then the answer is
    // no, and the step goes on waiting.
    const auto isAllowed = [this] {
        const auto* director = _dataManager->GetData<PopupsController>(PopupsController::DataID);
        return director && director->CanShowTutorial();
    };
    // Unscaled time keeps the delay the same when the game's time is slowed or paused.
    const double warningTime = Clock::Current().GetUnscaledTime() + PopupWaitWarningDelay;
    co_await Until([&] { return isAllowed() || Clock::Current().GetUnscaledTime() >= warningTime; }, token);
    // The first wait ends by permission or by the deadline, so the condition is asked again. After
    // the deadline the error is logged once, and the second wait has no time limit; the step still
    // completes if permission comes.
    if (!isAllowed()) {
        Log::Error(
            Format("[SupportDiagnostics] Tutorial step still waiting for the popup queue; "
                   "step={0}; waited={1}; the tutorial cannot continue.",
                   GetObject().GetName(), PopupWaitWarningDelay));
        co_await Until(isAllowed, token);
    }
    Complete();
}

REGISTER(TutorialStepBlackMarketAnchor)
void TutorialStepBlackMarketAnchor::Describe(Fields<TutorialStepBlackMarketAnchor>& fields) {
    FIELDS(_blackMarketScreen);
}
void TutorialStepBlackMarketAnchor::Activate() {
    TutorialStepAnchor::Activate();
    // The subscription is kept so that Deactivate can end it. Otherwise a reward selected later
    // would complete a step that is no longer active.
    _onRewardSelected = _blackMarketScreen->OnRewardSelected.Subscribe([this] { Complete(); });
}
void TutorialStepBlackMarketAnchor::Deactivate() {
    TutorialStepAnchor::Deactivate();
    _onRewardSelected.Unsubscribe();
}

REGISTER(TutorialShopPanelUpdate)
void TutorialShopPanelUpdate::Describe(Fields<TutorialShopPanelUpdate>& fields) { FIELDS(_goldShopPanel); }
// The containers are updated at the end of the step, and nothing is done here at its start.
void TutorialShopPanelUpdate::Deactivate() { _goldShopPanel->UpdateContainers(); }

}  // namespace game
