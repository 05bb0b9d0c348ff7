#pragma once
#include "engine/base/date_time.h"
#include "game/ui/framework/ui_element.h"

namespace engine {
class Label;
}

namespace game {

class GameManager;

// The time that a duel waits for a lost connection. It runs on while the player is away.
class LoseConnectionScreen : public AbstractScreen {
    REFLECTED(LoseConnectionScreen, AbstractScreen)
    static void Describe(Fields<LoseConnectionScreen>& fields);

public:
    Event<> OnLoseConnection;  // the time is over

    float TimeOut() const { return _timeOut; }  // the whole time, in seconds
    void StartTimer(float seconds);             // 0: the whole time

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void Construct(Needs needs) { needs(_gameManager); }
    void OnFocusChanged(bool hasFocus);
    Task<> Count();
    void ShowTime();

    Ref<Label> _timerText;
    float _timeOut = 10;
    GameManager* _gameManager = nullptr;
    float _currentTimer = 0;
    SequenceId _counting = 0;
    std::optional<DateTime> _lostFocusTime;
};

}  // namespace game
