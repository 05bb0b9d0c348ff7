#include "game/ui/behaviours/behaviour.h"

#include "engine/base/fields.h"
#include "engine/base/register.h"
#include "engine/scene/container.h"
#include "engine/tasks/waits.h"

namespace game {

REGISTER(Behaviour)
REGISTER(ComplexBehaviour)
REGISTER(DelayBehaviour)

// ---- lists

void Inject(const Behaviours& steps, Container& container) {
    for (const auto& step : steps) container.Inject(dynamic_cast<Object&>(*step));
}
void Initialize(const Behaviours& steps, Object* data) {
    for (const auto& step : steps) step->Initialize(data);
}
Task<> Execute(Behaviours steps) {
    for (const auto& step : steps) co_await step->Execute();
}
void Interrupt(const Behaviours& steps) {
    for (const auto& step : steps) step->Interrupt();
}

// ---- Behaviour

void Behaviour::Initialize(Object*) {
    _isExecuted = false;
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
    _isExecuted = true;
}
void Behaviour::Interrupt() {
    if (_isExecuted) return;
    _isExecuted = true;
    Finish();
    _run.Cancel();
}
Task<> Behaviour::Run(CancelToken) {
    Finish();
    return {};
}

// ---- ComplexBehaviour

void ComplexBehaviour::Describe(Fields<ComplexBehaviour>& fields) {
    fields("_behaviours", &ComplexBehaviour::_behaviours);
}
void ComplexBehaviour::Construct(Container& container) { Inject(_behaviours, container); }
void ComplexBehaviour::Initialize(Object* data) {
    Behaviour::Initialize(data);
    game::Initialize(_behaviours, data);
}
void ComplexBehaviour::Interrupt() {
    if (!_isExecuted) game::Interrupt(_behaviours);
}

// ---- DelayBehaviour

void DelayBehaviour::Describe(Fields<DelayBehaviour>& fields) { fields("_delay", &DelayBehaviour::_delay); }
Task<> DelayBehaviour::Run(CancelToken token) { co_await Seconds(_delay, token); }

}  // namespace game
