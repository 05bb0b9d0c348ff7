#pragma once
// All timers of the game, and the tick of everything that counts down. They outlive the run.
//
// A named timer counts game time up to its end, while the game runs. A real-time timer ends at a moment of the trusted
// clock, whether the game runs or not.
#include "engine/base/event.h"
#include "engine/scene/container.h"
#include "game/services/time/safe_time_service.h"
#include "game/services/timers/timer_config.h"

namespace game {

class DatabaseManager;

class TimerManager : public Object, public IInitializable, public IDisposable {
    REFLECTED(TimerManager, Object, IInitializable, IDisposable)
public:
    Event<> OnSecondTick{Failures::Logged};  // of game time
    Event<const std::string&> OnTimerFinished{Failures::Logged};
    Event<const TimerRef&> OnTimerStarted{Failures::Logged};

    // ---- named timers

    // Goes on from where it was.
    void StartTimer(const std::string& name, int maxSeconds);
    float GetTimerSeconds(std::string_view name) const;  // that it has counted; 0 for an unknown one
    // Whether it has counted less than its length in the config.
    bool IsTimerActive(std::string_view name) const;

    // ---- real-time timers

    // A timer that ends more than a week after this counts as set on a wrong date, and is over at once.
    static constexpr TimeSpan LongestRealTimer{7 * 24 * TimeSpan::TicksPerHour};

    void StartTimer(const TimerRef& id, TimeSpan duration);
    void SetTimer(const TimerRef& id, TimeSpan duration);  // the same, but tells nobody
    bool IsTimerActive(const TimerRef& id) const { return TimeLeft(id) > TimeSpan(); }
    bool ContainsTimer(const TimerRef& id) const { return _activeRealTimers.Contains(id); }  // also when it is over
    TimeSpan TimeLeft(const TimerRef& id) const;  // negative when it is over, 0 when it never ran

    void ProvideTimersToDatabase();
    void Stop() { _stop.Cancel(); }  // the tick

    void Initialize() override;
    void Dispose() override;

private:
    void Construct(Needs needs) { needs(_timerConfig, _databaseManager); }
    Task<> Tick(CancelToken token);
    Task<> Count(std::string name, int maxSeconds);
    void EndMistakenTimers();

    TimerConfig* _timerConfig = nullptr;
    DatabaseManager* _databaseManager = nullptr;
    Map<std::string, float> _activeTimers;      // seconds
    Map<TimerRef, DateTime> _activeRealTimers;  // their ends
    const std::shared_ptr<SafeTimeService> _safeTime = Make<SafeTimeService>();
    CancelSource _stop;
};

}  // namespace game
