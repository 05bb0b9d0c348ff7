#pragma once
// Adverts that advertise nothing: a window in which the player says whether he has watched one. There is no network of
// adverts that could send an interstitial, so none is ever ready.
#include <deque>
#include <functional>
#include <limits>
#include <optional>
#include <string>

#include "engine/tasks/task.h"
#include "game/publisher_sdk/adverts.h"

namespace game {

class TestAdverts : public Object, public IAdverts {
    REFLECTED(TestAdverts, Object, IAdverts)
public:
    TestAdverts();

    bool CanShowInterstitial() const override;
    void ShowInterstitial(WhenDone whenDone, bool ignoreConditions) override;
    bool IsRewardedReady() const override { return isRewardedLoaded && !_isShowing; }
    void ShowRewarded(WhenDone whenDone) override;
    bool IsWindowOpen() const override { return _isShowing; }
    void EnablePremium() override;
    void CountGame() override { ++_gamesSinceInterstitial; }

    // ---- for tests, in place of the player and of the advertisers

    struct Reply {
        bool isWatched = true;
        float seconds = 0;             // how long the advert is open
        bool isRewardedBefore = true;  // OnRewardReceived is raised before the end; off: never
        float silence = 0;             // seconds from the end to the answer
    };
    static constexpr float Never = std::numeric_limits<float>::infinity();  // for `silence`
    std::deque<Reply> replies;  // to the next adverts; when there is none, a window shows
    bool isRewardedLoaded = true;
    bool isInterstitialLoaded = false;

private:
    enum class Kind : uint8_t { Interstitial, Rewarded };
    Task<> Show(Kind kind, WhenDone whenDone);
    Task<bool> Play(Kind kind);
    void Earn(Kind kind);
    double GetSecondsPlayed() const;  // in all runs together
    void SaveSecondsPlayed() const;

    bool _isShowing = false;
    std::optional<double> _lastInterstitial, _lastRewarded;  // ended at this unscaled time
    int _gamesSinceInterstitial = 0;
    float _secondsPlayedBefore = 0;
    Subscriptions _subscriptions;
};

}  // namespace game
