/*
 * Plays the queued steps on the Unit, one tick for each fixed step. Move advances both queues,
 * merges the running steps into one direction and passes it on until the connection is lost.
 */
#include "game/duel/opponents/bot_movement.h"

#include "engine/base/clock.h"
#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/waits.h"
#include "game/connection/connection_manager.h"
#include "game/duel/fighters/unit.h"
#include "game/duel/game_manager.h"

namespace game::Legacy {

REGISTER(BotMovement)

template <class Step>
void BotMovement::Queue<Step>::Add(std::optional<Step> step, bool clearPrevious) {
    if (clearPrevious) {
        steps.clear();
        // The time belongs to the front step. Left as it was, it would shorten the next one.
        elapsed = 0;
    }
    if (step) steps.push_back(*step);
}

template <class Step>
std::optional<Step> BotMovement::Queue<Step>::Advance(float seconds) {
    if (steps.empty()) return {};
    // A copy, because the step may be removed below and is still returned for this tick. With
    // ticks of 0.02 s, a step of 0.05 s runs for three of them; the excess isn't carried over.
    const Step step = steps.front();
    elapsed += seconds;
    if (elapsed >= step.Time) {
        steps.pop_front();
        elapsed = 0;
    }
    return step;
}

void BotMovement::AddXStep(std::optional<XBotStep> step, bool clearPrevious) { _xQueue.Add(step, clearPrevious); }
void BotMovement::AddYStep(std::optional<YBotStep> step, bool clearPrevious) { _yQueue.Add(step, clearPrevious); }

void BotMovement::OnEnable() {
    WhileEnabled(_connectionManager->OnConnectionResult.Subscribe([this](bool result) { OnConnectionResult(result); }));
    // The event tells only of later results, so the last one is fetched here.
    _connectionResult = _connectionManager->PreviousConnectionResult();
    StartSequence(Move());
}

Task<> BotMovement::Move() {
    Unit& unit = *GetComponent<Unit>();
    vec2 direction(0);
    while (!_gameManager->LostConnection()) {
        const float seconds = Clock::Current().GetFixedStep();
        const std::optional<XBotStep> x = _xQueue.Advance(seconds);
        const std::optional<YBotStep> y = _yQueue.Advance(seconds);
        if (x) direction.x = x->X;
        if (y) direction.y = y->Y;
        // Before a good connection result the queues run on, but the unit gets no direction.
        if (_connectionResult) unit.SetMoveDirection(direction, !x || x->Freeze);
        co_await FixedStep();
    }
}

}  // namespace game::Legacy
