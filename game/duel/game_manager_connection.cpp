// A duel waits while the phone is offline, for as long as the screen that tells it counts down. Then it is lost.
#include <algorithm>
#include <cmath>

#include "engine/base/clock.h"
#include "engine/tasks/waits.h"
#include "game/connection/connection_manager.h"
#include "game/duel/game_manager.h"
#include "game/duel/lose_connection_screen.h"
#include "game/ui/framework/ui_container.h"
#include "game/ui/framework/ui_manager.h"

namespace game::Legacy {

Task<> GameManager::OnConnectionResult(bool connectionResult) {
    if (_lostConnection) co_return;
    _connectionResult = connectionResult;
    if (connectionResult) {
        HideLoseConnectionScreen();
        co_return;
    }
    if (_isMatchEnd) co_return;  // a duel that has ended needs no connection
    if (_loseConnectionScreen || _isLoadingConnectionScreen) co_return;

    _isLoadingConnectionScreen = true;
    _loseConnectionScreen = co_await _uiManager->ShowUiElement<LoseConnectionScreen>(UiLayers::Loading);
    _isLoadingConnectionScreen = false;
    // The connection may have come back, or the duel may have ended, while the screen was opening.
    if (_connectionResult || _isMatchEnd) HideLoseConnectionScreen();
    if (!_loseConnectionScreen) co_return;

    float seconds = 0;  // the screen's whole time
    if (_lostFocusTime) {
        // The calendar may have been set back meanwhile.
        const double away = std::max((Clock::Current().GetUtcNow() - *_lostFocusTime).GetTotalSeconds(), 0.0);
        seconds = static_cast<float>(std::trunc(_loseConnectionScreen->TimeOut() - away));
    }
    _loseConnectionScreen->StartTimer(seconds);
    const bool wasOverBefore = seconds < 0;  // while the player was away
    _onLoseConnection = _loseConnectionScreen->OnLoseConnection.Subscribe(
        [this, wasOverBefore] { OnLoseConnection(!wasOverBefore).Forget(); });
}

void GameManager::HideLoseConnectionScreen() {
    if (!_loseConnectionScreen) return;
    _onLoseConnection.Unsubscribe();
    _uiManager->HideUiElement(_loseConnectionScreen.Get());
    _loseConnectionScreen = nullptr;
}

// A pause may leave the countdown less time than the check takes that follows it.
Task<> GameManager::OnLoseConnection(bool waitsForCheck) {
    if (waitsForCheck && _lostFocusTime) co_await Until([this] { return !_lostFocusTime; }, UntilDisabled());
    if (!_loseConnectionScreen || std::exchange(_lostConnection, true)) co_return;
    OnLostConnection.Raise();
    HideLoseConnectionScreen();
    ForceFinishGame(false);
}

// After a pause the duel counts as offline until a check says otherwise.
Task<> GameManager::GameManagerOnApplicationFocus(bool pauseStatus) {
    constexpr double DelayOfCheck = 1.5;  // seconds
    if (_isMatchEnd) co_return;
    if (pauseStatus) {
        _loseConnectionTokenSource.Cancel();
        _lostFocusTime = Clock::Current().GetUtcNow();
        co_return;
    }
    if (!_lostFocusTime) co_return;

    const Event<bool>& result = _connectionManager->OnConnectionResult;
    if (_connectionManager->NeedToCheck()) {
        result.Raise(false);
        _loseConnectionTokenSource = CancelSource();
        co_await Seconds(DelayOfCheck, _loseConnectionTokenSource.GetToken());
        // A failed check must be remembered: only then does a later one tell that the connection is back.
        if (co_await _connectionManager->IsConnected(true)) result.Raise(true);
    } else {
        result.Raise(true);
    }
    _lostFocusTime.reset();
}

}  // namespace game::Legacy
