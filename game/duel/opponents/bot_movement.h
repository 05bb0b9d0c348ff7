#pragma once
// Moves the opponent by two queues of steps, one for his way and one for his posture. Without a step for his way he
// stands still, and without one for his posture he keeps the last.
#include <deque>
#include <optional>

#include "engine/scene/component.h"
#include "game/names.h"

namespace game {
class ConnectionManager;
}

namespace game::Legacy {

class GameManager;
class Unit;

struct XBotStep {
    float X = 0;          // As for Unit::SetMoveDirection. He faces the player, so 1 runs towards smaller x.
    float Time = 0;       // seconds; each step lasts for at least one fixed step
    bool Freeze = false;  // He holds the direction on the spot.
};
struct YBotStep {
    float Y = 0;
    float Time = 0;
};

class BotMovement : public Component {
    REFLECTED(BotMovement, Component)
public:
    // `clearPrevious` first drops the running step and all that are queued.
    void AddXStep(std::optional<XBotStep> step, bool clearPrevious = false);
    void AddYStep(std::optional<YBotStep> step, bool clearPrevious = false);
    void Stand() {
        AddXStep({}, true);
        AddYStep({}, true);
    }

protected:
    void OnEnable() override;

private:
    template <class Step>
    struct Queue {
        std::deque<Step> steps;  // The first one is running.
        float elapsed = 0;

        void Add(std::optional<Step> step, bool clearPrevious);
        std::optional<Step> Advance(float seconds);  // Returns the step that is running, if any.
    };

    void Construct(Needs needs) { needs(_gameManager, _connectionManager); }
    void OnConnectionResult(bool result) { _connectionResult = result; }
    Task<> Move();

    const GameManager* _gameManager = nullptr;
    const ConnectionManager* _connectionManager = nullptr;
    bool _connectionResult = false;
    Queue<XBotStep> _xQueue;
    Queue<YBotStep> _yQueue;
};

}  // namespace game::Legacy
