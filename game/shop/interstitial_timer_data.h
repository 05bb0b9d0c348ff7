#pragma once
#include <memory>

#include "engine/base/object.h"
#include "game/names.h"

namespace game {

// How long a new player plays before the first advert between duels. The publisher may tune it.
class OstrelInterstitialTimerData : public Object {
    REFLECTED(OstrelInterstitialTimerData, Object)
    static void Describe(Fields<OstrelInterstitialTimerData>& fields);

public:
    // The publisher's, or one with the defaults.
    static std::shared_ptr<const OstrelInterstitialTimerData> GetData();

    int delayInSecondsBeforeFirstInterstitialAd = 900;
};

}  // namespace game
