#pragma once
// What a coroutine can wait for: co_await Seconds(2). With a token, the wait ends when that is cancelled, and throws
// Cancelled. No wait for time, frames or a condition ends in the frame it began in, not even Seconds(0). Waits that are
// due in the same step of the frame (application.cpp) resume in the order in which they began.
#include <functional>

#include "engine/tasks/cancel.h"
#include "engine/tasks/coroutine.h"
#include "engine/tasks/scheduler.h"

namespace engine {

class Wait {
public:
    using Condition = std::function<bool()>;

    Wait(Step step, CancelToken token) : _step(step), _token(std::move(token)) {}
    Wait(TimeBase base, double seconds, CancelToken token)
        : _step(Step::Update), _base(base), _seconds(seconds), _token(std::move(token)) {}
    Wait(Condition condition, CancelToken token)
        : _step(Step::Update), _condition(std::move(condition)), _token(std::move(token)) {}
    Wait(const Wait&) = delete;
    ~Wait();

    bool await_ready() const noexcept { return false; }
    template <class P>
    bool await_suspend(std::coroutine_handle<P> waiter) {
        return Begin(waiter.promise());
    }
    void await_resume();

private:
    friend class Scheduler;

    bool Begin(Coroutine& waiter);
    // Whether it may end now that its time has come.
    bool IsDue();

    Step _step;
    const TimeBase _base = TimeBase::Scaled;
    bool _isCancelled = false;
    int _place = -1;  // in the scheduler's list of its step
    const double _seconds = 0;
    Coroutine* _waiter = nullptr;
    Condition _condition;
    std::exception_ptr _error;  // of the condition
    CancelToken _token;
    Subscription _onCancel;
};

inline Wait NextFrame(CancelToken token = {}) { return Wait(Step::Update, std::move(token)); }
// Game time: stands still while the time scale is 0.
inline Wait Seconds(double seconds, CancelToken token = {}) {
    return Wait(TimeBase::Scaled, seconds, std::move(token));
}
// The same time without its scale.
inline Wait UnscaledSeconds(double seconds, CancelToken token = {}) {
    return Wait(TimeBase::Unscaled, seconds, std::move(token));
}
inline Wait RealSeconds(double seconds, CancelToken token = {}) {
    return Wait(TimeBase::Real, seconds, std::move(token));
}
// Tested once a frame, just before the coroutine goes on; write `if (!ready) co_await Until(...)` to test at once.
inline Wait Until(Wait::Condition condition, CancelToken token = {}) {
    return Wait(std::move(condition), std::move(token));
}
// The very start of the next frame, before input and updates.
inline Wait StartOfFrame(CancelToken token = {}) { return Wait(Step::FrameStart, std::move(token)); }
// After the physics of the next fixed step.
inline Wait FixedStep(CancelToken token = {}) { return Wait(Step::FixedStep, std::move(token)); }
// After all OnLateUpdate of this frame.
inline Wait AfterLateUpdates(CancelToken token = {}) { return Wait(Step::LateUpdate, std::move(token)); }
// After everything is drawn.
inline Wait EndOfFrame(CancelToken token = {}) { return Wait(Step::FrameEnd, std::move(token)); }

}  // namespace engine
