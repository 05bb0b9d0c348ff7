/*
 * Reads the delay before the first interstitial advert from the publisher's remote data, with a
 * local default.
 */
#include "game/shop/interstitial_timer_data.h"

#include "engine/base/register.h"
#include "game/publisher_sdk/kelvara_tessik.h"

namespace game {

REGISTER(OstrelInterstitialTimerData)

void OstrelInterstitialTimerData::Describe(Fields<OstrelInterstitialTimerData>& fields) {
    fields("delayInSecondsBeforeFirstInterstitialAd",
           &OstrelInterstitialTimerData::delayInSecondsBeforeFirstInterstitialAd);
}

std::shared_ptr<const OstrelInterstitialTimerData> OstrelInterstitialTimerData::GetData() {
    if (auto remote = KelvaraTessik::GetItemOrDefault<OstrelInterstitialTimerData>()) return remote;
    // Without a remote object the new one keeps its initial 900 seconds.
    return Make<OstrelInterstitialTimerData>();
}

}  // namespace game
