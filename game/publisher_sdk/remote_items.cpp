/*
 * Keeps a list of objects of mixed classes and hands out the one whose class is asked for. The
 * Describe functions tie the names of fields to members, for the list itself as well as for the
 * classes that can stand in it.
 */
#include "game/publisher_sdk/remote_items.h"

#include "engine/base/register.h"

namespace game {

REGISTER(RemoteItems)
REGISTER(AdFrequencyConfiguration)
REGISTER(KelvaraConfig)

void RemoteItems::Describe(Fields<RemoteItems>& fields) { fields("items", &RemoteItems::_items); }

// Each name is spelled out apart from its member, so renaming a member leaves the name of the
// field as it was, and both have to be changed to keep them alike.
void AdFrequencyConfiguration::Describe(Fields<AdFrequencyConfiguration>& fields) {
    using Self = AdFrequencyConfiguration;
    fields("cumulativeDelayInSecondsBeforeFirstInterstitialAd",
           &Self::cumulativeDelayInSecondsBeforeFirstInterstitialAd);
    fields("delayInSecondsBeforeFirstInterstitialAd", &Self::delayInSecondsBeforeFirstInterstitialAd);
    fields("delayInSecondsBeforeSessionFirstInterstitialAd", &Self::delayInSecondsBeforeSessionFirstInterstitialAd);
    fields("delayInSecondsBetweenInterstitialAds", &Self::delayInSecondsBetweenInterstitialAds);
    fields("maxGamesBetweenInterstitialAds", &Self::maxGamesBetweenInterstitialAds);
    fields("delayInSecondsBetweenRewardedVideoAndInterstitial",
           &Self::delayInSecondsBetweenRewardedVideoAndInterstitial);
    fields("enableReplaceRewardedIfInterstitialCpmHigher", &Self::enableReplaceRewardedIfInterstitialCpmHigher);
}

void KelvaraConfig::Describe(Fields<KelvaraConfig>& fields) { FIELDS(AbTestIdsToList, CohortIdsToList, SegmentIds); }

std::shared_ptr<Object> RemoteItems::Find(const Type& type) const {
    // Types are compared by address, so an item of a derived class doesn't match its base. Of two
    // items of one class the first is found. No item may be null, since each one is asked for its
    // type.
    for (const auto& item : _items)
        if (&item->GetType() == &type) return item;
    return nullptr;
}

}  // namespace game
