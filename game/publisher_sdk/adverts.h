#pragma once
// What the kit needs of an advert network. content/publisher_sdk/kit.json names the class that is used.
#include <functional>
#include <string>

#include "engine/base/event.h"
#include "game/names.h"

namespace game {

class IAdverts {
public:
    using WhenDone = std::function<void(bool)>;  // may be none

    virtual ~IAdverts() = default;

    Event<> OnInterstitialShown{Failures::Logged}, OnRewardedShown{Failures::Logged};
    // The reward is earned, but the player still has to close the advert. The argument is the id of the ad unit. It is
    // raised only for the advert that was shown last: what an older one earns late would pay for the new one.
    Event<const std::string&> OnRewardReceived{Failures::Logged};

    // Whether the AdFrequencyConfiguration allows an interstitial now.
    virtual bool CanShowInterstitial() const = 0;
    // `whenDone` is told whether it was shown.
    virtual void ShowInterstitial(WhenDone whenDone, bool ignoreConditions) = 0;
    virtual bool IsRewardedReady() const = 0;
    // `whenDone` is told whether it was watched to its end.
    virtual void ShowRewarded(WhenDone whenDone) = 0;
    // Whether an advert covers the game. The game never gives up a video meanwhile.
    virtual bool IsWindowOpen() const = 0;

    // Stops the interstitials, also in later runs.
    virtual void EnablePremium() = 0;
    // A game has ended, which brings the next interstitial nearer.
    virtual void CountGame() = 0;
};

}  // namespace game
