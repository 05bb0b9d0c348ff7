#pragma once
// The clock is the only source of time in a run. Scaled and unscaled time stand still during a frame; real time goes
// on. A virtual clock advances only by what each frame is given, its date included: runs without a window and tests are
// repeatable and wait for nothing.
#include <chrono>
#include <cstdint>
#include <optional>

#include "engine/base/date_time.h"

namespace engine {

class Clock {
public:
    static Clock& Current();  // the current application's

    // Makes a clock that follows the device.
    Clock();
    // Makes a virtual clock that begins at this UTC date.
    explicit Clock(DateTime utcNow, TimeZone zone = TimeZone::Fixed({}));

    // These return the scaled seconds since the start and the length of this frame. Within a fixed step both are those
    // of the step.
    double GetTime() const { return _inFixedStep ? _fixedTime : _time; }
    float GetDelta() const { return _inFixedStep ? _fixedStep : _delta; }
    // The same without the time scale.
    double GetUnscaledTime() const { return _unscaledTime; }
    float GetUnscaledDelta() const { return _unscaledDelta; }
    // Seconds since the start at this very moment.
    double GetRealTime() const;
    // 1 in the first frame.
    int64_t GetFrame() const { return _frame; }

    // How fast scaled time runs; 0 stops it. A new value takes effect in the next frame.
    void SetTimeScale(float scale);
    // Scaled seconds between two fixed steps.
    float GetFixedStep() const { return _fixedStep; }
    void SetFixedStep(float seconds);

    DateTime GetUtcNow() const;
    DateTime GetLocalNow() const;
    const TimeZone& GetTimeZone() const { return _zone; }

    bool IsVirtual() const { return _virtualStart.has_value(); }
    // Sets the date of a virtual clock, as if the player had changed the device's date.
    void SetUtcNow(DateTime utcNow);
    void SetTimeZone(TimeZone zone) { _zone = zone; }

    // Begins a frame that lasts `seconds` by a virtual clock; a device's clock measures how long the last one took.
    void Advance(double seconds);
    // Begins the next fixed step that is due in this frame; false when there is none.
    bool BeginFixedStep();

private:
    // The length of a frame is capped, so that the game doesn't jump ahead after a hitch.
    static constexpr double LongestFrame = 1.0 / 3;

    std::chrono::steady_clock::time_point _start = std::chrono::steady_clock::now();
    std::optional<DateTime> _virtualStart;  // the date at unscaled time 0
    TimeZone _zone;
    double _time = 0;
    double _unscaledTime = 0;
    double _fixedTime = 0;
    float _delta = 0;
    float _unscaledDelta = 0;
    float _timeScale = 1;
    float _fixedStep = 0.02f;
    int64_t _frame = 0;
    bool _inFixedStep = false;
};

}  // namespace engine
