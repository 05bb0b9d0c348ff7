/*
 * On enabling, the first advert's delay from the test data goes to the timer manager, which counts
 * on from the seconds it already has; any change of focus, gained or lost, writes the timers.
 */
#include "game/services/timers/timer_controller.h"

#include "engine/base/register.h"
#include "game/core/ids/constants.h"
#include "game/services/ab_tests/interstitial_timer_data.h"
#include "game/services/timers/timer_manager.h"

namespace game {

REGISTER(TimerController)

void TimerController::OnEnable() {
    _timerManager->StartTimer(std::string(Constants::FirstInterstitialTimer),
                              OstrelInterstitialTimerData::GetData()->delayInSecondsBeforeFirstInterstitialAd);
}

void TimerController::OnAppFocus(bool) { _timerManager->ProvideTimersToDatabase(); }

}  // namespace game
