/*
 * Runs one loop that asks for the time about once a second, raises Tick with what is left and
 * ResetReached when the moment has passed. Start cancels the loop before it, so two never tick
 * side by side.
 */
#include "game/services/time/daily_reset_countdown.h"

#include "engine/base/register.h"
#include "engine/tasks/waits.h"
#include "game/services/time/wrong_clock.h"

namespace game {

REGISTER(DailyResetCountdown)

void DailyResetCountdown::Start() {
    Stop();
    _stop = CancelSource();
    Run(_stop.GetToken()).Forget();
}

Task<> DailyResetCountdown::Run(CancelToken token) {
    DateTime next = GetNextResetUtc(co_await _getUtcNow(token), _resetHour, _resetMinute);
    while (!token.IsCancelled()) {
        const DateTime now = co_await _getUtcNow(token);
        // The next reset is at most a day away. One more than 8 days ahead of `now` was computed
        // from a wrong clock and is replaced.
        if (now >= next || IsFromWrongClock(next, now + TimeSpan::FromDays(1))) {
            ResetReached.Raise();
            next = GetNextResetUtc(now, _resetHour, _resetMinute);
        }
        Tick.Raise(next - now);
        co_await Seconds(1, token);
    }
}

DateTime DailyResetCountdown::GetLastResetUtc(DateTime utcNow, int resetHour, int resetMinute) {
    return GetNextResetUtc(utcNow, resetHour, resetMinute) - TimeSpan::FromDays(1);
}

DateTime DailyResetCountdown::GetNextResetUtc(DateTime utcNow, int resetHour, int resetMinute) {
    const DateTime today(utcNow.GetYear(), utcNow.GetMonth(), utcNow.GetDay(), resetHour, resetMinute, 0,
                         DateTime::Kind::Utc);
    // With a reset at 5:30, exactly 5:30 already gives tomorrow, and GetLastResetUtc then gives
    // today.
    return utcNow < today ? today : today + TimeSpan::FromDays(1);
}

}  // namespace game
