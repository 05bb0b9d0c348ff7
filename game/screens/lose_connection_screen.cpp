/*
 * Counts down on a label while the connection is lost, and raises OnLoseConnection once the time
 * has run out. StartTimer begins or restarts the count, and time spent outside the app is taken
 * off too.
 */
#include "game/screens/lose_connection_screen.h"

#include <cmath>

#include "engine/base/clock.h"
#include "engine/base/format.h"
#include "engine/base/register.h"
#include "engine/tasks/waits.h"
#include "engine/ui/label.h"

namespace game {

REGISTER(LoseConnectionScreen)

void LoseConnectionScreen::Describe(Fields<LoseConnectionScreen>& fields) {
    fields("_timerText", &LoseConnectionScreen::_timerText)("_timeOut", &LoseConnectionScreen::_timeOut);
}

void LoseConnectionScreen::StartTimer(float seconds) {
    // Zero asks for the default time of the screen.
    _currentTimer = seconds == 0 ? _timeOut : seconds;
    _lostFocusTime.reset();
    // Without this an earlier count would go on beside the new one, and both would lower the same
    // timer.
    StopSequence(_counting);
    _counting = StartSequence(Count());
}

Task<> LoseConnectionScreen::Count() {
    for (ShowTime(); _currentTimer > 0; ShowTime()) {
        co_await Seconds(1);
        _currentTimer -= 1;
    }
    co_await NextFrame();
    OnLoseConnection.Raise();
}

void LoseConnectionScreen::ShowTime() { _timerText->SetText(Format("{0} s", std::max(_currentTimer, 0.f))); }

void LoseConnectionScreen::OnAppFocus(bool hasFocus) {
    const DateTime now = Clock::Current().GetUtcNow();
    if (!hasFocus)
        _lostFocusTime = now;
    else if (_lostFocusTime)
        _currentTimer -= static_cast<float>(std::trunc((now - *std::exchange(_lostFocusTime, {})).GetTotalSeconds()));
}

}  // namespace game
