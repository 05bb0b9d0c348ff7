#pragma once
// When adverts come between duels. The publisher may tune both of these.
#include <memory>

#include "engine/tasks/task.h"
#include "game/services/ab_tests/ab_test_manager.h"

namespace game {

// How long a new player plays before the first one, by the game's own timer.
class OstrelInterstitialTimerData : public IABTestData {
    REFLECTED(OstrelInterstitialTimerData, IABTestData)
    static void Describe(Fields<OstrelInterstitialTimerData>& fields);

public:
    // The defaults until the publisher's kit is ready, and from then on its item, if it has one.
    static std::shared_ptr<const OstrelInterstitialTimerData> GetData();
    void Init() override;

    int delayInSecondsBeforeFirstInterstitialAd = 900;
};

// The publisher's kit itself spaces the adverts out by these values, which it gets at the start.
class InterstitialTimerData : public IABTestData {
    REFLECTED(InterstitialTimerData, IABTestData)
    static void Describe(Fields<InterstitialTimerData>& fields);

public:
    static std::shared_ptr<const InterstitialTimerData> GetData();
    void Init() override;

    float delayInSecondsBeforeFirstInterstitialAd = 900;
    float delayInSecondsBetweenInterstitialAds = 150;
    float maxGamesBetweenInterstitialAds = 3;
    float delayInSecondsBetweenRewardedVideoAndInterstitial = 150;
    bool enableReplaceRewardedIfInterstitialCpmHigher = false;
    int delayInSecondsBeforeSessionFirstInterstitialAd = -1;
    int cumulativeDelayInSecondsBeforeFirstInterstitialAd = -1;

private:
    static Task<> Apply();
};

}  // namespace game
