#pragma once
// Counts down to what happens each day at the same time, in UTC:
//
//     _countdown = Make<DailyResetCountdown>([this](CancelToken token) { return GetUtcNow(token); }, 5, 30);
//     _subscriptions.Add(_countdown->ResetReached.Subscribe([this] { RenewOffers(); }));
//     _countdown->Start();
#include <functional>

#include "engine/base/date_time.h"
#include "engine/base/event.h"
#include "engine/base/object.h"
#include "engine/tasks/task.h"
#include "game/names.h"

namespace game {

class DailyResetCountdown : public Object {
    REFLECTED(DailyResetCountdown, Object)
public:
    using TimeSource = std::function<Task<DateTime>(CancelToken)>;

    DailyResetCountdown(TimeSource getUtcNow, int resetHour, int resetMinute)
        : _getUtcNow(std::move(getUtcNow)), _resetHour(resetHour), _resetMinute(resetMinute) {}

    Event<TimeSpan> Tick;  // each second of game time: what is left
    Event<> ResetReached;  // once, however many days have passed, and when a date that was far ahead has been corrected

    void Start();  // anew when it runs
    void Stop() { _stop.Cancel(); }

    // The moment itself counts as the last one.
    static DateTime GetLastResetUtc(DateTime utcNow, int resetHour, int resetMinute);
    static DateTime GetNextResetUtc(DateTime utcNow, int resetHour, int resetMinute);

private:
    Task<> Run(CancelToken token);

    const TimeSource _getUtcNow;
    const int _resetHour;
    const int _resetMinute;
    CancelSource _stop;
};

}  // namespace game
