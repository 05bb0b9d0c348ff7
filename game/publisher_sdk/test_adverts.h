#pragma once
// Adverts that advertise nothing: a window that counts down. Who closes it early has not watched it.
#include <deque>
#include <functional>
#include <optional>
#include <string>

#include "engine/base/event.h"
#include "engine/tasks/task.h"
#include "game/names.h"

namespace game {

class TestAdverts : public Object {
    REFLECTED(TestAdverts, Object)
public:
    TestAdverts();

    using WhenDone = std::function<void(bool)>;

    // Told whether it was shown.
    void ShowInterstitial(WhenDone whenDone, bool ignoreConditions);
    // Whether it is time for one, by the AdFrequencyConfiguration.
    bool CanShowInterstitial() const;
    // Told whether it was watched to its end.
    void ShowRewarded(WhenDone whenDone);
    bool IsRewardedReady() const { return isRewardedLoaded && !_isShowing; }

    // Players who paid for it see no interstitials; kept for later runs.
    void EnablePremium();
    void CountGame() { ++_gamesSinceInterstitial; }

    Event<> OnInterstitialShown{Failures::Logged}, OnRewardedShown{Failures::Logged};
    // The reward is earned; the player still has to close the advert.
    Event<const std::string&> OnRewardReceived{Failures::Logged};  // the place of the advert

    // ---- for tests, in place of the player and of the advertisers

    struct Reply {
        bool isWatched = true;
        float seconds = 0;             // how late it comes
        bool isRewardedBefore = true;  // OnRewardReceived is raised before the end; off: never
    };
    std::deque<Reply> replies;  // to the next adverts; when there is none, a window shows
    bool isRewardedLoaded = true;

private:
    enum class Kind : uint8_t { Interstitial, Rewarded };
    Task<> Show(Kind kind, WhenDone whenDone);
    Task<bool> Play(Kind kind);

    bool _isShowing = false;
    std::optional<double> _lastInterstitial, _lastRewarded;  // ended at this unscaled time
    int _gamesSinceInterstitial = 0;
    float _secondsPlayedBefore = 0;
    Subscription _onQuit;
};

}  // namespace game
