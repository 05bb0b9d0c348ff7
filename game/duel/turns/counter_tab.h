#pragma once
// Counts the seconds until one of the fighters may shoot.
#include "engine/scene/component.h"
#include "game/names.h"

namespace engine {
class Label;
}

namespace game::Legacy {

class CounterTab : public Component {
    REFLECTED(CounterTab, Component)
    static void Describe(Fields<CounterTab>& fields);

public:
    // The opponent hides so long; then the player is told to fire, until he does.
    void PlayerShooting(float time);
    // The player hides so long.
    void PlayerHiding(float time);
    void Shoot();
    // Ends the countdown and hides its signs.
    void Stop();

protected:
    void OnDisable() override { Stop(); }

private:
    Task<> Count(float time, bool isPlayerHiding);

    Ref<SceneObject> _timerPanel;
    Ref<Label> _timer;
    Ref<SceneObject> _enemyHiding, _playerHiding;  // whose time it is
    Ref<SceneObject> _fire;
    SequenceId _counting = 0;
};

}  // namespace game::Legacy
