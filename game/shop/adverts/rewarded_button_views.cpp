/*
 * Switches a button between two looks by polling the advertisement manager, and reports to the
 * publisher's SDK when a button is enabled. Enabling the controller sets the look at once and then
 * starts a loop that repeats this until the component is disabled.
 */
#include "game/shop/adverts/rewarded_button_views.h"

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/waits.h"
#include "game/publisher_sdk/kelvara_tessik.h"
#include "game/shop/adverts/advertisement_manager.h"

namespace game {
REGISTER(AdRewardAvailableController)
REGISTER(RVButtonShowEvent)

void AdRewardAvailableController::Describe(Fields<AdRewardAvailableController>& fields) {
    FIELDS(_adAvailable, _adNoAvailable);
}

void AdRewardAvailableController::OnEnable() {
    Refresh();
    KeepRefreshing(UntilDisabled()).Forget();
}

void AdRewardAvailableController::Refresh() {
    const bool isReady = _advertisementManager->IsAdRewardsAvailable();
    _adAvailable->SetActive(isReady);
    _adNoAvailable->SetActive(!isReady);
}

Task<> AdRewardAvailableController::KeepRefreshing(CancelToken token) {
    while (true) {
        // The wait comes first because OnEnable has already refreshed; a new state shows within
        // about three seconds.
        co_await Seconds(RefreshSeconds, token);
        Refresh();
    }
}

void RVButtonShowEvent::Describe(Fields<RVButtonShowEvent>& fields) { FIELDS(_rewardType); }
void RVButtonShowEvent::OnEnable() { KelvaraTessik::OnRewardedVideoButtonShown(_rewardType); }

}  // namespace game
