/*
 * Keeps the time of one motion. Advance adds a frame and Seek sets a time, and both reach GoTo,
 * which begins the motion on first use, finds turn and part, eases the part and calls Show. End
 * sets the final state and tells those who wait. Callbacks may stop or move the motion, so the
 * state is checked again after GoTo.
 */
#include "engine/tween/motion.h"

#include <algorithm>
#include <limits>

namespace engine::detail {

double Motion::GetTotal() const {
    return turns > 0 ? double(duration) * turns : std::numeric_limits<double>::infinity();
}

Motion::Extras& Motion::GetExtras() {
    if (!_extras) _extras = std::make_unique<Extras>();
    return *_extras;
}

void Motion::SetDelay(float seconds) {
    delay = seconds;
    _time = -seconds;
}

void Motion::Advance(float seconds) {
    constexpr double Rounding = 1e-5;  // of many short frames
    if (IsOrphan()) return Kill();
    const double total = GetTotal();
    double time = _time + (_isBackwards ? -seconds : seconds);
    // Within the delay only the time moves on; nothing has begun or is shown yet.
    if (time < 0 && !_isBackwards) {
        _time = time;
        return;
    }
    // Frames that should add up to the total may fall just short of it, which would cost one more
    // frame.
    if (time > total - Rounding) time = total;
    GoTo(std::max(time, 0.0));
    // Whoever was called on the way may have stopped or moved it.
    if (_state == State::Playing && (_isBackwards ? _time <= 0 : _time >= total)) End(State::AtEnd);
}

void Motion::Seek(double time) {
    if (_state == State::Killed) return;
    if (IsOrphan()) return Kill();
    // Seeking to the end again must not call `complete` a second time.
    const bool wasAtEnd = _state == State::AtEnd;
    const double total = GetTotal();
    _state = State::Playing;
    GoTo(std::clamp(time, 0.0, total));
    if (_state != State::Playing || time < total) return;
    if (wasAtEnd)
        _state = State::AtEnd;
    else
        End(State::AtEnd);
}

void Motion::GoTo(double time) {
    if (!_hasBegun) {
        _hasBegun = true;
        Begin();
    }
    _time = time;
    int64_t turn = 0;
    double part = 1;
    if (duration > 0) {
        turn = static_cast<int64_t>(time / duration);
        part = time / duration - turn;
        // At the very end the last turn is shown complete: with 3 turns of 2 seconds, time 6 gives
        // turn 2 and part 1, not the start of a fourth.
        if (turns > 0 && turn >= turns) {
            turn = turns - 1;
            part = 1;
        }
    }
    double t = turnsBack && turn % 2 ? 1 - part : part;
    if (_extras && !_extras->ease.keys.empty())
        t = _extras->ease.At(float(t));
    else if (ease != Ease::Linear)
        t = Eased(ease, float(t), overshoot);
    Show(turn, t);
    if (_extras && _extras->step) _extras->step();
}

void Motion::End(State state) {
    _state = state;
    if (!_extras) return;
    if (state == State::AtEnd && !_isBackwards && _extras->complete) _extras->complete();
    // Waiters are released after a kill too, unlike `complete`. The completion is taken out first,
    // so whoever goes on finds no old one here.
    if (const auto ended = std::exchange(_extras->ended, std::nullopt)) ended->Set();
}

bool Motion::Play(bool backwards) {
    if (_state == State::Killed || IsOrphan() || isPart) return false;
    _isBackwards = backwards;
    _state = State::Playing;
    return true;
}

void Motion::Pause() {
    if (_state == State::Playing) _state = State::Paused;
}

void Motion::Rewind(bool withDelay) {
    if (_state == State::Killed || IsOrphan()) return;
    // Before it has begun, no start value was read, so there is nothing to put back.
    if (_hasBegun) GoTo(0);
    if (_state == State::Killed) return;
    _time = withDelay ? -delay : 0;
    _state = State::Paused;
}

void Motion::Complete() {
    if (!IsActive() || IsOrphan()) return;
    _isBackwards = false;
    // An endless motion goes to the end of its present turn: with turns of 2 seconds, 3.2 goes to
    // just under 4, as 4 itself would show the next start.
    if (turns > 0)
        GoTo(GetTotal());
    else if (duration > 0)  // just before the next turn
        GoTo(std::nextafter((std::floor(std::max(_time, 0.0) / duration) + 1) * duration, 0));
    if (IsActive()) End(State::AtEnd);
}

void Motion::Kill() {
    if (_state != State::Killed) End(State::Killed);
}

void Motion::KillOf(const Object& object) {
    if (target == &object) Kill();
}

}  // namespace engine::detail
