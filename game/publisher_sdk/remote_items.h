#pragma once
// Values that the publisher tunes from afar, for all players or for a test group: objects of any class with fields, from
// content/publisher_sdk/remote_items.json.
//
//     const auto pace = KelvaraTessik::GetItem<AdFrequencyConfiguration>();
//     if (pace) Wait(pace->delayInSecondsBetweenInterstitialAds);
#include <memory>
#include <string>
#include <vector>

#include "engine/content/asset.h"
#include "game/names.h"

namespace game {

class RemoteItems : public Asset {
    REFLECTED(RemoteItems, Asset)
    static void Describe(Fields<RemoteItems>& fields);

public:
    // The item of exactly this class, or none.
    std::shared_ptr<Object> Find(const Type& type) const;

private:
    std::vector<std::shared_ptr<Object>> _items;
};

// How often interstitials may come. The game writes into it, too. A delay below 0 counts as none of its own.
class AdFrequencyConfiguration : public Object {
    REFLECTED(AdFrequencyConfiguration, Object)
    static void Describe(Fields<AdFrequencyConfiguration>& fields);

public:
    int cumulativeDelayInSecondsBeforeFirstInterstitialAd = -1;  // of all runs together
    int delayInSecondsBeforeFirstInterstitialAd =
        900;  // the game's own value; the test adverts count it over all runs too
    int delayInSecondsBeforeSessionFirstInterstitialAd = -1;  // the same for players who have seen one before
    int delayInSecondsBetweenInterstitialAds = 150;
    int maxGamesBetweenInterstitialAds = 3;  // so many games make up for that delay
    int delayInSecondsBetweenRewardedVideoAndInterstitial = 150;
    bool enableReplaceRewardedIfInterstitialCpmHigher = false;
};

// Which tests the player takes part in.
class KelvaraConfig : public Object {
    REFLECTED(KelvaraConfig, Object)
    static void Describe(Fields<KelvaraConfig>& fields);

public:
    std::vector<std::string> AbTestIdsToList;
    std::vector<std::string> CohortIdsToList;  // in each of those tests
    std::string SegmentIds;                    // with commas
};

}  // namespace game
