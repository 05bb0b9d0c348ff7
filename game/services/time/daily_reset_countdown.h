#pragma once
// Counts down to what happens each day at the same time, in UTC:
//
//     _countdown = Make<DailyResetCountdown>(_safeTime, 5, 30);
//     _subscriptions.Add(_countdown->ResetReached.Subscribe([this] { RenewOffers(); }));
//     _countdown->Start();
#include <memory>

#include "engine/base/event.h"
#include "game/services/time/safe_time_service.h"

namespace game {

class DailyResetCountdown : public Object {
    REFLECTED(DailyResetCountdown, Object)
public:
    DailyResetCountdown(std::shared_ptr<ITimeProvider> time, int resetHour, int resetMinute)
        : _time(std::move(time)), _resetHour(resetHour), _resetMinute(resetMinute) {}

    Event<TimeSpan> Tick;  // each second of game time: what is left
    Event<> ResetReached;  // once, however many days have passed

    void Start();  // anew when it runs
    void Stop() { _stop.Cancel(); }

    // The moment itself counts as the last one.
    static DateTime GetLastResetUtc(DateTime utcNow, int resetHour, int resetMinute);
    static DateTime GetNextResetUtc(DateTime utcNow, int resetHour, int resetMinute);

private:
    Task<> Run(CancelToken token);

    const std::shared_ptr<ITimeProvider> _time;
    const int _resetHour;
    const int _resetMinute;
    CancelSource _stop;
};

}  // namespace game
