#pragma once
// How long the player has played, in game time, over all his visits. Daily tasks count by it.
#include "engine/base/date_time.h"
#include "engine/base/event.h"
#include "engine/scene/container.h"
#include "engine/tasks/task.h"
#include "game/names.h"

namespace game {

class DatabaseManager;
class GameManager;

class PlaytimeManager : public Object, public IPostInitializable, public IDisposable {
    REFLECTED(PlaytimeManager, Object, IPostInitializable, IDisposable)
public:
    Event<float> OnTimeSpend{Failures::Logged};  // each full minute: the seconds

    TimeSpan PlayedTime() const { return TimeSpan::FromSeconds(_secondsPlayed); }
    // The next save has it.
    void ResetSecondsPlayed() { _secondsPlayed = 0; }

    void PostInitialize() override;
    void Dispose() override;
    bool IsEnabled() const { return _isEnabled; }

private:
    void Construct(Needs needs) { needs(_databaseManager, _gameManager); }
    Task<> CountSeconds();
    void SaveNow();

    DatabaseManager* _databaseManager = nullptr;
    GameManager* _gameManager = nullptr;
    int32_t _secondsPlayed = 0;
    bool _isEnabled = false;
    Subscriptions _subscriptions;
};

}  // namespace game
