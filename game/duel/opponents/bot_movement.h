#pragma once
// Moves the opponent by two queues of steps, one for his way and one for his posture. An empty queue lets him stand.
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
    float X = 0;     // as Unit::SetMoveDirection takes it: 1 runs toward smaller x, for he faces the player
    float Time = 0;  // seconds; each step lasts one fixed step at least
    bool Freeze = false;
};
struct YBotStep {
    float Y = 0;
    float Time = 0;
};

class BotMovement : public Component {
    REFLECTED(BotMovement, Component)
public:
    // `clearPrevious` drops all that is queued, and the step that runs.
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
        std::deque<Step> steps;  // the first one runs
        float elapsed = 0;

        void Add(std::optional<Step> step, bool clearPrevious);
        std::optional<Step> Advance(float seconds);  // the step that runs, if any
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
