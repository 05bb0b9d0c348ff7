/*
 * Runs lists of steps in order and lets their owner cut them short or start them anew. Initialize
 * comes before each run, as it clears the executed flag. Execute then awaits Run, while Interrupt
 * jumps to the end state through Finish and cancels the waits.
 */
#include "game/ui/behaviours/behaviour.h"

#include <stdexcept>

#include "engine/base/fields.h"
#include "engine/base/register.h"
#include "engine/scene/container.h"
#include "engine/tasks/waits.h"

namespace game {

REGISTER(Behaviour)
REGISTER(ComplexBehaviour)
REGISTER(DelayBehaviour)

// ---- lists

static IBehaviour& Require(const std::shared_ptr<IBehaviour>& step) {
    if (!step) throw std::logic_error("a list of behaviours has an empty entry");
    return *step;
}

void Inject(const Behaviours& steps, Container& container) {
    for (const auto& step : steps) container.Inject(dynamic_cast<Object&>(Require(step)));
}
void Initialize(const Behaviours& steps, DataRef data) {
    for (const auto& step : steps) Require(step).Initialize(data);
}
// Takes the list by value, so that the steps stay alive while the coroutine is suspended.
Task<> Execute(Behaviours steps) {
    for (const auto& step : steps) co_await Require(step).Execute();
}
void Interrupt(const Behaviours& steps) {
    for (const auto& step : steps) Require(step).Interrupt();
}

// ---- Behaviour

void Behaviour::Initialize(DataRef) {
    _isExecuted = false;
    // Counted up before the cancel: a run that began as 3 wakes to find 4 and gives up instead of
    // going on to its next step.
    ++_runs;
    std::exchange(_run, {}).Cancel();
}
Task<> Behaviour::Execute() {
    if (_isExecuted) co_return;
    const int run = _runs;
    try {
        co_await Run(_run.GetToken());
    } catch (const Cancelled&) {
        if (!_isExecuted || run != _runs) throw;  // else it was interrupted: the next step comes
    }
    // A killed tween resumes its waiter at once. The run waits until the later steps have been interrupted too.
    if (_isInterrupting) co_await NextFrame();
    if (run != _runs) throw Cancelled();
    _isExecuted = true;
}
void Behaviour::Interrupt() {
    if (_isExecuted) return;
    // Set before the cancel, by which Execute tells an interruption from a failure and ends
    // normally.
    _isExecuted = true;
    _isInterrupting = true;
    try {
        Finish();
    } catch (...) {
        _isInterrupting = false;
        throw;
    }
    _isInterrupting = false;
    _run.Cancel();
}
Task<> Behaviour::Run(CancelToken) {
    // A step without a Run of its own does the same whether executed or interrupted.
    Finish();
    return {};
}

// ---- ComplexBehaviour

void ComplexBehaviour::Describe(Fields<ComplexBehaviour>& fields) { FIELDS(_behaviours); }
void ComplexBehaviour::Construct(Container& container) { Inject(_behaviours, container); }
void ComplexBehaviour::Initialize(DataRef data) {
    Behaviour::Initialize(data);
    game::Initialize(_behaviours, data);
}
void ComplexBehaviour::Interrupt() {
    // The flag is left to Execute, which sets it once the run has passed through the interrupted
    // steps.
    if (!_isExecuted) game::Interrupt(_behaviours);
}

// ---- DelayBehaviour

void DelayBehaviour::Describe(Fields<DelayBehaviour>& fields) { FIELDS(_delay); }
Task<> DelayBehaviour::Run(CancelToken token) {
    if (_delay < 0) throw std::out_of_range("the delay of a behaviour is negative");
    co_await Seconds(_delay, token);
}

}  // namespace game
