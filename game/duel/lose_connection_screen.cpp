#include "game/duel/lose_connection_screen.h"

#include <algorithm>
#include <cmath>

#include "engine/base/clock.h"
#include "engine/base/format.h"
#include "engine/base/register.h"
#include "engine/tasks/waits.h"
#include "engine/ui/label.h"
#include "game/services/game_manager.h"

namespace game {

REGISTER(LoseConnectionScreen)

void LoseConnectionScreen::Describe(Fields<LoseConnectionScreen>& fields) { FIELDS(_timerText, _timeOut); }

void LoseConnectionScreen::OnEnable() {
    AbstractScreen::OnEnable();
    _currentTimer = 0;
    WhileEnabled(_gameManager->OnAppFocus.Subscribe([this](bool hasFocus) { OnFocusChanged(hasFocus); }));
}

void LoseConnectionScreen::OnDisable() {
    AbstractScreen::OnDisable();
    _currentTimer = 0;
    StopSequence(_counting);
    _lostFocusTime.reset();  // The next countdown must not lose the time that has passed since.
}

void LoseConnectionScreen::StartTimer(float seconds) {
    _currentTimer = seconds == 0 ? _timeOut : seconds;
    StopSequence(_counting);
    _counting = StartSequence(Count());
}

Task<> LoseConnectionScreen::Count() {
    for (ShowTime(); _currentTimer > 0; ShowTime()) {
        co_await Seconds(1);
        _currentTimer -= 1;
        // A window that lost the focus may play on. What is counted here must not be taken off again afterwards.
        if (_lostFocusTime) _lostFocusTime = *_lostFocusTime + TimeSpan::FromSeconds(1);
    }
    _currentTimer = 0;
    co_await NextFrame();
    OnLoseConnection.Raise();
}

void LoseConnectionScreen::ShowTime() { _timerText->SetText(Format("{0} s", std::max(_currentTimer, 0.f))); }

void LoseConnectionScreen::OnFocusChanged(bool hasFocus) {
    const DateTime now = Clock::Current().GetUtcNow();
    if (!hasFocus) {
        _lostFocusTime = now;
    } else if (_lostFocusTime) {
        const double away = (now - *std::exchange(_lostFocusTime, {})).GetTotalSeconds();
        _currentTimer -= static_cast<float>(std::trunc(std::max(away, 0.0)));  // the calendar may have been set back
    }
}

}  // namespace game
