/*
 * Finds out again and again whether the internet can be reached and announces changes. Initialize
 * starts an endless loop that asks and then waits. IsConnected compares the answer with the
 * remembered one and passes a change to SendConnectionResult, which holds a loss back for a while
 * so that a quick return can cancel it. While NeedToCheck is false, the answer is yes and nobody
 * is asked or told.
 */
#include "game/connection/connection_manager.h"

#include <algorithm>

#include "engine/base/register.h"
#include "engine/net/http.h"
#include "engine/tasks/waits.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/services/addresses.h"

namespace game {

REGISTER(ConnectionConfig)
REGISTER(ConnectionManager)

void ConnectionConfig::Describe(Fields<ConnectionConfig>& fields) {
    fields("_inaccuracy", &ConnectionConfig::Inaccuracy);
    fields("_checkInterval", &ConnectionConfig::CheckInterval);
    fields("_timeOut", &ConnectionConfig::TimeOut);
    fields("_debugMode", &ConnectionConfig::DebugMode);
    fields("_internet", &ConnectionConfig::Internet);
}
const std::string& ConnectionConfig::CheckURL() const { return Addresses::Get().CheckURL; }

bool ConnectionManager::NeedToCheck() const {
    constexpr int WinsOfNewPlayers = 4;
    return _arenaManager->GetTotalGames(GameResult::Win) > WinsOfNewPlayers;
}

Task<> ConnectionManager::CheckConnection() {
    while (true) {
        co_await IsConnected(true);
        co_await WaitForNextCheck();
    }
}

// A duel waits only some seconds for a lost connection, and a check after a pause may be the first to miss it.
Task<> ConnectionManager::WaitForNextCheck() {
    // The interval is cut into slices so that a loss noticed meanwhile by another caller ends the
    // wait early. An interval of 2.5 gives waits of 1, 1 and 0.5 seconds; after a failed check
    // only the first is made.
    constexpr double PauseWhileOffline = 1;  // seconds
    double left = _connectionConfig->CheckInterval;
    do {
        co_await UnscaledSeconds(std::min(left, PauseWhileOffline));
        left -= PauseWhileOffline;
    } while (left > 0 && PreviousConnectionResult());
}

Task<bool> ConnectionManager::IsConnected(bool needSendEvent) {
    if (!NeedToCheck()) co_return true;
    try {
        const bool isConnected = co_await Ask();
        // An empty optional differs from true and false alike, so the first answer is announced
        // even when it is a yes.
        if (needSendEvent && std::exchange(_previousConnectionResult, isConnected) != isConnected)
            SendConnectionResult(isConnected).Forget();
        co_return isConnected;
    } catch (const std::exception&) {
        if (std::exchange(_previousConnectionResult, false) != false) SendConnectionResult(false).Forget();
        co_return false;
    }
}

Task<bool> ConnectionManager::Ask() {
    const ConnectionConfig& config = *_connectionConfig;
    if (config.DebugMode) co_return config.Internet;
    if (config.CheckURL().empty()) co_return true;
    const HttpAnswer answer = co_await Http::Send({.address = config.CheckURL(), .timeout = double(config.TimeOut)});
    // Redirects count as reached: 204 and 302 mean connected, 404 and 500 don't.
    co_return answer.status > 0 && answer.status < 400;
}

Task<> ConnectionManager::SendConnectionResult(bool isConnected) {
    if (!NeedToCheck()) co_return;
    // The newest result wins: with an Inaccuracy of 3, a loss that is followed by a return 2
    // seconds later is dropped in its wait.
    _sending.Cancel();
    _sending = CancelSource();
    // Taken before the first wait, because a later call replaces _sending and this one must keep
    // to its own source.
    const CancelToken token = _sending.GetToken();
    co_await NextFrame();  // Only a loss can be taken back: a regained connection is always announced.
    if (!isConnected) co_await UnscaledSeconds(_connectionConfig->Inaccuracy, token);
    OnConnectionResult.Raise(isConnected);
}

}  // namespace game
