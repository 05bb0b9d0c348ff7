/*
 * Plays test adverts and decides when an interstitial may come. ShowInterstitial and ShowRewarded
 * both start Show, which takes the next prepared reply or else asks the player in a KitWindow,
 * then notes when the advert ended, raises an event and calls back. CanShowInterstitial weighs
 * those notes against the remote AdFrequencyConfiguration. The premium flag, the seconds played
 * and whether an interstitial was ever seen are kept in the settings store for later runs.
 */
#include "game/publisher_sdk/test_adverts.h"

#include "engine/application.h"
#include "engine/base/clock.h"
#include "engine/base/register.h"
#include "engine/base/settings_store.h"
#include "engine/tasks/waits.h"
#include "game/core/localization/localization.h"
#include "game/publisher_sdk/kelvara_tessik.h"
#include "game/publisher_sdk/kit_window.h"

namespace game {

REGISTER(TestAdverts)

namespace {
constexpr std::string_view PremiumKey = "KelvaraTessik.Premium";
constexpr std::string_view HasSeenKey = "KelvaraTessik.HasSeenInterstitial";
constexpr std::string_view SecondsKey = "KelvaraTessik.SecondsPlayed";
SettingsStore& Settings() { return *Application::Current().settingsStore; }
}  // namespace

TestAdverts::TestAdverts() : _secondsPlayedBefore(Settings().GetFloat(SecondsKey)) {
    _subscriptions.Add(Application::Current().OnQuit.Subscribe([this] { SaveSecondsPlayed(); }));
    // The flag is ignored, so the time is saved when a pause begins and when it ends. A phone may
    // end a paused game without a quit.
    _subscriptions.Add(Application::Current().OnPause.Subscribe([this](bool) { SaveSecondsPlayed(); }));
}

// The sum is formed anew from the value loaded at the start, so frequent saving counts nothing
// twice: 600 seconds from earlier runs and 300 in this one give 900.
double TestAdverts::GetSecondsPlayed() const { return _secondsPlayedBefore + Clock::Current().GetUnscaledTime(); }
void TestAdverts::SaveSecondsPlayed() const { Settings().SetFloat(SecondsKey, static_cast<float>(GetSecondsPlayed())); }

void TestAdverts::EnablePremium() { Settings().SetBool(PremiumKey, true); }

bool TestAdverts::CanShowInterstitial() const {
    const auto pace = KelvaraTessik::GetItem<AdFrequencyConfiguration>();
    if (!isInterstitialLoaded || !pace || _isShowing || Settings().GetBool(PremiumKey)) return false;
    const double now = Clock::Current().GetUnscaledTime();
    // This comes before the other delays, so not even enough finished games bring an interstitial
    // right after a rewarded advert.
    if (_lastRewarded && now - *_lastRewarded < pace->delayInSecondsBetweenRewardedVideoAndInterstitial) return false;
    // After the first interstitial of this run, either enough time or enough games will do. With
    // 150 seconds and 3 games configured, 40 seconds and 3 games suffice.
    if (_lastInterstitial)
        return now - *_lastInterstitial >= pace->delayInSecondsBetweenInterstitialAds ||
               _gamesSinceInterstitial >= pace->maxGamesBetweenInterstitialAds;
    const bool hasSeenOne = Settings().GetBool(HasSeenKey);
    // This delay is measured within the current run only. At its default of -1 it is passed over,
    // and the totals below decide.
    if (hasSeenOne && pace->delayInSecondsBeforeSessionFirstInterstitialAd >= 0)
        return now >= pace->delayInSecondsBeforeSessionFirstInterstitialAd;
    // Both totals have to be reached. The cumulative one is met at once at its default of -1, so
    // the other, 900 by default, decides alone.
    return GetSecondsPlayed() >= pace->delayInSecondsBeforeFirstInterstitialAd &&
           GetSecondsPlayed() >= pace->cumulativeDelayInSecondsBeforeFirstInterstitialAd;
}

void TestAdverts::ShowInterstitial(WhenDone whenDone, bool ignoreConditions) {
    // ignoreConditions lifts the delays, the premium flag and the check for a loaded advert, but
    // never shows two adverts at once.
    if (_isShowing || (!ignoreConditions && !CanShowInterstitial())) {
        if (whenDone) whenDone(false);
    } else {
        Show(Kind::Interstitial, std::move(whenDone)).Forget();
    }
}

void TestAdverts::ShowRewarded(WhenDone whenDone) {
    if (!IsRewardedReady()) {
        if (whenDone) whenDone(false);
    } else {
        Show(Kind::Rewarded, std::move(whenDone)).Forget();
    }
}

Task<> TestAdverts::Show(Kind kind, WhenDone whenDone) {
    // Set before the first wait, so that another request in the same frame is refused.
    _isShowing = true;
    co_await NextFrame();  // it has to come up first
    Reply reply;
    if (replies.empty()) {
        reply.isWatched = co_await Play(kind);
    } else {
        reply = replies.front();
        replies.pop_front();
        if (reply.seconds > 0) co_await UnscaledSeconds(reply.seconds);
        if (reply.isWatched && reply.isRewardedBefore) Earn(kind);
    }
    // Cleared before the events and the callback, so that their handlers can already ask for the
    // next advert.
    _isShowing = false;
    const double now = Clock::Current().GetUnscaledTime();
    if (kind == Kind::Interstitial) {
        _lastInterstitial = now;
        _gamesSinceInterstitial = 0;
        Settings().SetBool(HasSeenKey, true);
        OnInterstitialShown.Raise();
    } else {
        _lastRewarded = now;
        OnRewardedShown.Raise();
    }
    // The events are out by now; only the callback is held back. With Never it doesn't come at
    // all.
    if (reply.silence > 0) co_await UnscaledSeconds(reply.silence);
    // An interstitial counts as done even when it wasn't watched to the end; a rewarded advert
    // doesn't.
    if (whenDone) whenDone(kind == Kind::Interstitial || reply.isWatched);
}

void TestAdverts::Earn(Kind kind) {
    if (kind == Kind::Rewarded) OnRewardReceived.Raise("test_rewarded");
}

Task<bool> TestAdverts::Play(Kind kind) {
    const bool isRewarded = kind == Kind::Rewarded;
    KitWindow& window =
        KitWindow::Open(Localization::GetTranslation("Kit.TestAdvert"),
                        Localization::GetTranslation(isRewarded ? "Kit.TestRewardedText" : "Kit.TestAdvertText"));
    // An interstitial gets an empty second answer, which hides that button.
    window.SetAnswers(Localization::GetTranslation("Kit.Continue"),
                      isRewarded ? Localization::GetTranslation("Kit.Close") : std::string());
    // A copy, because the window destroys itself as it answers, and a reference to its member
    // wouldn't outlast it.
    const Completion<bool> answer = window.GetAnswer();
    const bool isWatched = co_await answer;
    if (isWatched) Earn(kind);
    co_return isWatched;
}

}  // namespace game
