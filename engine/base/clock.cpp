/*
 * Advance starts a frame and moves the unscaled and scaled times. BeginFixedStep is then called
 * until it returns false, because scaled time reads as the step's time until that happens.
 */
#include "engine/base/clock.h"

#include <algorithm>
#include <stdexcept>

#include "engine/application.h"

namespace engine {

Clock& Clock::Current() { return *Application::Current().clock; }

Clock::Clock() : _zone(TimeZone::Device()) {}
Clock::Clock(DateTime utcNow, TimeZone zone)
    : _virtualStart(DateTime(utcNow.GetTicks(), DateTime::Kind::Utc)), _zone(zone) {}

double Clock::GetRealTime() const {
    if (IsVirtual()) return _unscaledTime;
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - _start).count();
}

void Clock::SetTimeScale(float scale) {
    // Written this way, the test also rejects NaN.
    if (!(scale >= 0)) throw std::invalid_argument("time can't run backwards");
    _timeScale = scale;
}

void Clock::SetFixedStep(float seconds) {
    if (!(seconds > 0)) throw std::invalid_argument("a fixed step takes time");
    _fixedStep = seconds;
}

DateTime Clock::GetUtcNow() const {
    if (IsVirtual()) return *_virtualStart + TimeSpan(static_cast<int64_t>(_unscaledTime * TimeSpan::TicksPerSecond));
    using Ticks = std::chrono::duration<int64_t, std::ratio<1, TimeSpan::TicksPerSecond>>;
    const auto sinceEpoch = std::chrono::system_clock::now().time_since_epoch();
    return DateTime::FromUnixSeconds(0) + TimeSpan(std::chrono::duration_cast<Ticks>(sinceEpoch).count());
}

DateTime Clock::GetLocalNow() const {
    const DateTime utc = GetUtcNow();
    return DateTime((utc + _zone.GetOffset(utc)).GetTicks(), DateTime::Kind::Local);
}

// Moves the start date, not the elapsed time, so running times don't jump.
void Clock::SetUtcNow(DateTime utcNow) {
    if (!IsVirtual()) throw std::logic_error("only a virtual clock can be set");
    *_virtualStart += utcNow - GetUtcNow();
}

void Clock::Advance(double seconds) {
    // A device's clock ignores the argument and takes all real time since the last frame.
    if (!IsVirtual()) seconds = GetRealTime() - _unscaledTime;
    _unscaledDelta = static_cast<float>(seconds);
    _unscaledTime += seconds;
    // Only scaled time is capped; unscaled time must keep up with real time.
    const double scaled = (IsVirtual() ? seconds : std::min(seconds, LongestFrame)) * _timeScale;
    _delta = static_cast<float>(scaled);
    _time += scaled;
    ++_frame;
}

bool Clock::BeginFixedStep() {
    // What adding up many frames loses is no reason to do a step one frame later.
    constexpr double tolerance = 1e-6;
    // With steps of 0.02, a first frame of 0.05 gets two steps, and the remaining 0.01 counts
    // towards the next frame.
    _inFixedStep = _fixedTime + _fixedStep <= _time + tolerance;
    if (_inFixedStep) _fixedTime += _fixedStep;
    return _inFixedStep;
}

}  // namespace engine
