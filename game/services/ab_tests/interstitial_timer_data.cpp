/*
 * Keeps the two sets of advert timings that are in force, and swaps each for the publisher's item
 * when the kit reports that it has started. Init only subscribes; the swap happens in the
 * callback. Readers get a shared pointer from GetData, so an object they hold stays alive after a
 * swap. The pace values are also copied into the kit's own configuration by Apply.
 */
#include "game/services/ab_tests/interstitial_timer_data.h"

#include "engine/application.h"
#include "engine/base/numbers.h"
#include "engine/base/register.h"
#include "engine/tasks/waits.h"
#include "game/publisher_sdk/kelvara_tessik.h"

namespace game {
REGISTER(OstrelInterstitialTimerData)
REGISTER(InterstitialTimerData)

void OstrelInterstitialTimerData::Describe(Fields<OstrelInterstitialTimerData>& fields) {
    // The keys are given as text, so renaming a member doesn't change what is read.
    fields("delayInSecondsBeforeFirstInterstitialAd",
           &OstrelInterstitialTimerData::delayInSecondsBeforeFirstInterstitialAd);
}

void InterstitialTimerData::Describe(Fields<InterstitialTimerData>& fields) {
    using Data = InterstitialTimerData;
    fields("delayInSecondsBeforeFirstInterstitialAd", &Data::delayInSecondsBeforeFirstInterstitialAd);
    fields("delayInSecondsBetweenInterstitialAds", &Data::delayInSecondsBetweenInterstitialAds);
    fields("maxGamesBetweenInterstitialAds", &Data::maxGamesBetweenInterstitialAds);
    fields("delayInSecondsBetweenRewardedVideoAndInterstitial",
           &Data::delayInSecondsBetweenRewardedVideoAndInterstitial);
    fields("enableReplaceRewardedIfInterstitialCpmHigher", &Data::enableReplaceRewardedIfInterstitialCpmHigher);
    fields("delayInSecondsBeforeSessionFirstInterstitialAd", &Data::delayInSecondsBeforeSessionFirstInterstitialAd);
    fields("cumulativeDelayInSecondsBeforeFirstInterstitialAd",
           &Data::cumulativeDelayInSecondsBeforeFirstInterstitialAd);
}

namespace {

// The two objects that are in force in this run.
class CurrentInterstitialTimers : public Object {
    REFLECTED(CurrentInterstitialTimers, Object)
public:
    // Both start with the defaults, so GetData has an object to return before the kit is ready.
    std::shared_ptr<const OstrelInterstitialTimerData> first = Make<OstrelInterstitialTimerData>();
    std::shared_ptr<const InterstitialTimerData> pace = Make<InterstitialTimerData>();
};
REGISTER(CurrentInterstitialTimers)

CurrentInterstitialTimers& Current() {
    // The holder is registered on first use and belongs to the application's container, so both
    // classes share one instance there.
    return Application::Current().container->GetOrRegister<CurrentInterstitialTimers>();
}

// The remote item replaces the whole object; its values aren't merged with the defaults. Without
// one, a fresh object with the defaults is made.
template <class T>
std::shared_ptr<const T> GetRemoteOrDefault() {
    if (auto remote = KelvaraTessik::GetItemOrDefault<T>()) return remote;
    return Make<T>();
}

}  // namespace

std::shared_ptr<const OstrelInterstitialTimerData> OstrelInterstitialTimerData::GetData() { return Current().first; }
std::shared_ptr<const InterstitialTimerData> InterstitialTimerData::GetData() { return Current().pace; }

void OstrelInterstitialTimerData::Init() {
    // The callback captures nothing and looks the holder up when it runs, so it doesn't depend on
    // this test object still being alive.
    KelvaraTessik::SubscribeOnInitFinishedEvent(
        [](const auto&) { Current().first = GetRemoteOrDefault<OstrelInterstitialTimerData>(); });
}

void InterstitialTimerData::Init() {
    KelvaraTessik::SubscribeOnInitFinishedEvent([](const auto&) {
        // The swap must come before Apply, which reads the pace through GetData. Nothing waits for
        // Apply, because it may take many frames.
        Current().pace = GetRemoteOrDefault<InterstitialTimerData>();
        Apply().Forget();
    });
}

Task<> InterstitialTimerData::Apply() {
    // The configuration may not exist yet when the kit reports that it has started, so this asks
    // once per frame until it does. There is no time limit.
    std::shared_ptr<AdFrequencyConfiguration> kit;
    while (!(kit = KelvaraTessik::GetItem<AdFrequencyConfiguration>())) co_await NextFrame();
    // Read after the wait, so the values are those in force at the moment of copying.
    const auto data = GetData();
    // The float values are turned into whole numbers for the kit, so 150.0 becomes 150. The flag
    // and the last two values are passed on as they are, including their default of -1.
    kit->delayInSecondsBeforeFirstInterstitialAd = ToInteger(data->delayInSecondsBeforeFirstInterstitialAd);
    kit->delayInSecondsBetweenInterstitialAds = ToInteger(data->delayInSecondsBetweenInterstitialAds);
    kit->maxGamesBetweenInterstitialAds = ToInteger(data->maxGamesBetweenInterstitialAds);
    kit->delayInSecondsBetweenRewardedVideoAndInterstitial =
        ToInteger(data->delayInSecondsBetweenRewardedVideoAndInterstitial);
    kit->enableReplaceRewardedIfInterstitialCpmHigher = data->enableReplaceRewardedIfInterstitialCpmHigher;
    kit->delayInSecondsBeforeSessionFirstInterstitialAd = data->delayInSecondsBeforeSessionFirstInterstitialAd;
    kit->cumulativeDelayInSecondsBeforeFirstInterstitialAd = data->cumulativeDelayInSecondsBeforeFirstInterstitialAd;
}

}  // namespace game
