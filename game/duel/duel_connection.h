#pragma once
// Lets a duel wait while the phone is offline, for as long as the screen that tells it counts down. A part of the duel's
// controller, on the same object.
#include <optional>

#include "engine/base/date_time.h"
#include "engine/scene/component.h"
#include "game/names.h"

namespace game {
class ConnectionManager;
class GameManager;
class LoseConnectionScreen;
class UiManager;
}  // namespace game

namespace game::Legacy {

class DuelConnection : public Component {
    REFLECTED(DuelConnection, Component)
public:
    Event<> OnLost;  // the time is over

    bool IsConnected() const { return _isConnected; }
    // The duel is decided: nobody waits for the internet any more.
    void StopCaring() { _isDecided = true; }

    // As the last check left it.
    void Begin();

protected:
    void OnEnable() override;

private:
    void Construct(ConnectionManager& connection, UiManager& uiManager, game::GameManager& lifecycle);
    void OnConnectionResult(bool isConnected);
    Task<> OpenScreen();
    void HideScreen();
    void Lose();
    void OnAppPaused(bool isPaused);
    Task<> CheckAfterPause();

    ConnectionManager* _connection = nullptr;
    UiManager* _uiManager = nullptr;
    game::GameManager* _lifecycle = nullptr;

    bool _isConnected = true;
    bool _isDecided = false;
    Ref<LoseConnectionScreen> _screen;
    Task<> _opening;  // of the screen
    Subscription _onLoseConnection;
    std::optional<DateTime> _lostFocusTime;  // the player has left the game
    SequenceId _check = 0;
};

}  // namespace game::Legacy
