/*
 * Keeps two kinds of timers in two maps and writes both to the database under separate keys. A
 * named timer adds up frame deltas in a coroutine, while a real-time timer is only a stored end
 * that is compared with the clock when somebody asks. Initialize loads both maps before it starts
 * the tick, and Dispose saves them before it cancels the tick.
 */
#include "game/services/timers/timer_manager.h"

#include "engine/base/clock.h"
#include "engine/base/register.h"
#include "engine/tasks/waits.h"
#include "game/core/ids/constants.h"
#include "game/publisher_sdk/ostrel_custom_debugger.h"
#include "game/services/ab_tests/interstitial_timer_data.h"
#include "game/services/saves/database_manager.h"
#include "game/services/time/wrong_clock.h"

namespace game {

REGISTER(TimerManager)

void TimerManager::Initialize() {
    if (const auto saved = _databaseManager->Find<Map<std::string, float>>(_timerConfig->TimersDatabaseKey()))
        _activeTimers = *saved;
    if (const auto saved = _databaseManager->Find<Map<TimerRef, DateTime>>(_timerConfig->TimersUIDDatabaseKey()))
        _activeRealTimers = *saved;
    Tick(_stop.GetToken()).Forget();
}

Task<> TimerManager::Tick(CancelToken token) {
    // The sync comes before the first check, because EndMistakenTimers judges every saved end by
    // this clock and overwrites those it rejects.
    co_await _safeTime->TrySyncWithServer(token, TimeSpan::FromSeconds(2));
    while (!token.IsCancelled()) {
        EndMistakenTimers();
        OnSecondTick.Raise();
        co_await Seconds(1, token);
    }
}

// A timer that was set while the phone's clock was far ahead is over now, and whatever rests after it rests from now on.
void TimerManager::EndMistakenTimers() {
    const DateTime now = _safeTime->UtcNow();
    bool hasChanged = false;
    for (auto& [id, end] : _activeRealTimers) {
        if (!IsFromWrongClock(end, now + LongestRealTimer)) continue;
        // The entry stays in the map, so ContainsTimer still finds it while IsTimerActive is
        // already false.
        end = now;
        hasChanged = true;
    }
    if (hasChanged) ProvideTimersToDatabase();
}

void TimerManager::Dispose() {
    ProvideTimersToDatabase();
    Stop();
}

void TimerManager::ProvideTimersToDatabase() {
    _databaseManager->ProvideImmediatly(_timerConfig->TimersDatabaseKey(), _activeTimers);
    _databaseManager->ProvideImmediatly(_timerConfig->TimersUIDDatabaseKey(), _activeRealTimers);
}

void TimerManager::StartTimer(const std::string& name, int maxSeconds) { Count(name, maxSeconds).Forget(); }

// Takes the name by value, because the coroutine goes on after StartTimer has returned, when the
// caller's string may be gone.
Task<> TimerManager::Count(std::string name, int maxSeconds) {
    float seconds = GetTimerSeconds(name);
    // The test comes after the wait, so a timer that is already full still counts one frame and
    // raises OnTimerFinished again: 30 saved seconds of 30 become 30.02, and the loop ends.
    do {
        co_await NextFrame();
        seconds += Clock::Current().GetDelta();
        _activeTimers[name] = seconds;
        if (name == Constants::FirstInterstitialTimer) OstrelCustomDebugger::SetMyString(seconds);
    } while (seconds < maxSeconds);
    OnTimerFinished.Raise(name);
}

float TimerManager::GetTimerSeconds(std::string_view name) const {
    const float* const seconds = _activeTimers.Find(name);
    return seconds ? *seconds : 0;
}

bool TimerManager::IsTimerActive(std::string_view name) const {
    // The length of this one comes from the test data and not from the config, as in
    // TimerController.
    if (name == Constants::FirstInterstitialTimer)
        return GetTimerSeconds(name) < OstrelInterstitialTimerData::GetData()->delayInSecondsBeforeFirstInterstitialAd;
    const float* const length = _timerConfig->Timers().Find(name);
    // A name that the config doesn't list is never active, however long it has counted.
    return length && GetTimerSeconds(name) < *length;
}

void TimerManager::SetTimer(const TimerRef& id, TimeSpan duration) {
    _activeRealTimers[id] = _safeTime->UtcNow() + duration;
    ProvideTimersToDatabase();
}

void TimerManager::StartTimer(const TimerRef& id, TimeSpan duration) {
    _activeRealTimers[id] = _safeTime->UtcNow() + duration;
    // The new end is stored by now, so a subscriber that asks for TimeLeft gets the new value.
    OnTimerStarted.Raise(id);
    ProvideTimersToDatabase();
}

TimeSpan TimerManager::TimeLeft(const TimerRef& id) const {
    const DateTime* const end = _activeRealTimers.Find(id);
    return end ? *end - _safeTime->UtcNow() : TimeSpan();
}

}  // namespace game
