/*
 * Counts the seconds on from the saved total, raises an event at each full minute, and saves then
 * as well as on pause and quit.
 */
#include "game/progression/playtime_manager.h"

#include "engine/base/numbers.h"
#include "engine/base/register.h"
#include "engine/tasks/waits.h"
#include "game/services/game_manager.h"
#include "game/services/saves/database_manager.h"

namespace game {

namespace {
constexpr std::string_view DatabaseKey = "Playtime";
constexpr int32_t Minute = 60;
}  // namespace

REGISTER(PlaytimeManager)

void PlaytimeManager::PostInitialize() {
    if (const auto saved = _databaseManager->Find<std::string>(DatabaseKey))
        _secondsPlayed = ToInteger(static_cast<double>(ParseInteger(*saved).value_or(0)));
    CountSeconds().Forget();
    _subscriptions.Add(_gameManager->OnAppPause.Subscribe([this](bool) { SaveNow(); }));
    _subscriptions.Add(_gameManager->OnAppQuit.Subscribe([this] { SaveNow(); }));
    _isEnabled = true;
}

void PlaytimeManager::Dispose() {
    // The handlers capture `this`, so they must not outlive the object.
    _subscriptions.Unsubscribe();
    _isEnabled = false;
}

Task<> PlaytimeManager::CountSeconds() {
    while (true) {
        co_await Seconds(1);
        _secondsPlayed = ToInteger(_secondsPlayed + 1.0);
        // Minutes go by the total and not by the visit: with 90 seconds saved, the first event
        // comes 30 seconds after the start, at 120.
        if (_secondsPlayed % Minute != 0) continue;
        _databaseManager->ProvideByQueue(DatabaseKey, std::to_string(_secondsPlayed));
        OnTimeSpend.Raise(static_cast<float>(_secondsPlayed));
    }
}

// Saves the seconds since the last full minute, which the queued saves in CountSeconds don't
// cover.
void PlaytimeManager::SaveNow() { _databaseManager->ProvideImmediatly(DatabaseKey, std::to_string(_secondsPlayed)); }

}  // namespace game
