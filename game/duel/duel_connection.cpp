/*
 * Follows the connection during a duel and opens or hides the screen that counts down while it is
 * gone. Results from the connection manager and from the check after a pause both pass through
 * OnConnectionResult. If the screen reports that its time is over, Lose hides it and raises
 * OnLost.
 */
#include "game/duel/duel_connection.h"

#include <cmath>

#include "engine/base/clock.h"
#include "engine/base/register.h"
#include "engine/tasks/waits.h"
#include "game/screens/lose_connection_screen.h"
#include "game/services/connection/connection_manager.h"
#include "game/services/game_manager.h"
#include "game/ui/ui_container.h"
#include "game/ui/ui_manager.h"

namespace game::Legacy {

REGISTER(DuelConnection)

void DuelConnection::Construct(ConnectionManager& connection, UiManager& uiManager, game::GameManager& lifecycle) {
    _connection = &connection;
    _uiManager = &uiManager;
    _lifecycle = &lifecycle;
}

void DuelConnection::OnEnable() {
    WhileEnabled(
        _connection->OnConnectionResult.Subscribe([this](bool isConnected) { OnConnectionResult(isConnected); }));
    WhileEnabled(_lifecycle->OnAppPause.Subscribe([this](bool isPaused) { OnAppPaused(isPaused); }));
}

void DuelConnection::Begin() { OnConnectionResult(_connection->PreviousConnectionResult()); }

void DuelConnection::OnConnectionResult(bool isConnected) {
    // Once the duel is decided a loss is ignored, but a return still passes, so that a screen
    // already open gets hidden.
    if (!isConnected && _isDecided) return;
    _isConnected = isConnected;
    // _screen stays empty until the opening has finished, so _opening is asked as well; otherwise
    // a second loss in that time would open a second screen.
    if (isConnected)
        HideScreen();
    else if (!_screen && _opening.IsDone())
        _opening = OpenScreen();
}

Task<> DuelConnection::OpenScreen() {
    _screen = co_await _uiManager->ShowUiElement<LoseConnectionScreen>(UiLayers::Loading);
    if (!_screen) co_return;
    // HideScreen did nothing if the connection came back during the wait, as _screen was still
    // empty, so it is repeated here.
    if (_isConnected) {  // again, meanwhile
        HideScreen();
        co_return;
    }
    _onLoseConnection = _screen->OnLoseConnection.Subscribe([this] { Lose(); });
    // The time that the player was away counts.
    const double away = _lostFocusTime ? (Clock::Current().GetUtcNow() - *_lostFocusTime).GetTotalSeconds() : 0;
    // With a TimeOut of 30 and 4.6 seconds away, 25.4 is cut to 25.
    _screen->StartTimer(std::trunc(_screen->TimeOut() - static_cast<float>(away)));
}

void DuelConnection::HideScreen() {
    if (!_screen) return;
    _onLoseConnection.Unsubscribe();
    _uiManager->HideUiElement(_screen.Get());
    _screen = nullptr;
}

void DuelConnection::Lose() {
    HideScreen();
    OnLost.Raise();
}

void DuelConnection::OnAppPaused(bool isPaused) {
    if (_isDecided) return;
    if (isPaused) {
        // A new pause ends a check still under way; the return starts a fresh one, measured from
        // the new time.
        StopSequence(_check);
        _lostFocusTime = Clock::Current().GetUtcNow();
    } else if (_lostFocusTime) {
        _check = StartSequence(CheckAfterPause());
    }
}

// The duel waits until it is known whether the internet is still there.
Task<> DuelConnection::CheckAfterPause() {
    constexpr double DelayOfCheck = 1.5;
    if (_connection->NeedToCheck()) {
        // This object listens to the event too, so raising false opens the screen until the answer
        // is known.
        _connection->OnConnectionResult.Raise(false);
        co_await Seconds(DelayOfCheck);
        if (co_await _connection->IsConnected(false)) _connection->OnConnectionResult.Raise(true);
    } else {
        _connection->OnConnectionResult.Raise(true);
    }
    // Cleared last, because OpenScreen, set off by the false result above, reads it.
    _lostFocusTime.reset();
}

}  // namespace game::Legacy
