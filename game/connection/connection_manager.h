#pragma once
// Whether the phone reaches the internet, checked again and again. New players count as connected and are left alone.
#include <optional>

#include "engine/base/event.h"
#include "engine/content/asset.h"
#include "engine/scene/container.h"
#include "engine/tasks/task.h"
#include "game/names.h"

namespace game {

class ArenaManager;

class ConnectionConfig : public Asset {
    REFLECTED(ConnectionConfig, Asset)
    static void Describe(Fields<ConnectionConfig>& fields);

public:
    float Inaccuracy = 3;      // seconds that a connection may be lost before anybody is told
    float CheckInterval = 10;  // seconds; while the phone is offline, the next check comes after one
    int TimeOut = 5;           // seconds
    // It stands in configs/addresses. While it is empty, the phone counts as connected.
    const std::string& CheckURL() const;

    bool DebugMode = false;  // asks nobody: the answer is `Internet`
    bool Internet = false;
};

class ConnectionManager : public Object, public IInitializable {
    REFLECTED(ConnectionManager, Object, IInitializable)
public:
    // It is lost (false) or back. A short loss isn't told. Others may raise it, too.
    Event<bool> OnConnectionResult;

    // The player has won more than 4 duels.
    bool NeedToCheck() const;
    // What the last check said; true before the first one.
    bool PreviousConnectionResult() const { return !NeedToCheck() || _previousConnectionResult.value_or(true); }
    // Checks now. With `needSendEvent` a change is told and remembered.
    Task<bool> IsConnected(bool needSendEvent);

    void Initialize() override { CheckConnection().Forget(); }

private:
    void Construct(Needs needs) { needs(_connectionConfig, _arenaManager); }
    Task<> CheckConnection();
    Task<> WaitForNextCheck();
    Task<bool> Ask();
    Task<> SendConnectionResult(bool isConnected);

    ConnectionConfig* _connectionConfig = nullptr;
    ArenaManager* _arenaManager = nullptr;
    std::optional<bool> _previousConnectionResult;
    CancelSource _sending;
};

}  // namespace game
