#include "game/ui/behaviours/behaviour.h"

#include "engine/base/fields.h"
#include "engine/base/register.h"
#include "engine/scene/container.h"
#include "engine/tasks/waits.h"

namespace game {

REGISTER(Behaviour)
REGISTER(InstantBehaviour)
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

void Behaviour::Initialize(Object*) {
    _isExecuted = false;
    std::exchange(_run, {}).Cancel();
}

// ---- InstantBehaviour

Task<> InstantBehaviour::Execute() {
    Interrupt();
    return {};
}
void InstantBehaviour::Interrupt() {
    if (_isExecuted) return;
    Apply();
    _isExecuted = true;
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
Task<> ComplexBehaviour::Execute() {
    if (_isExecuted) co_return;
    co_await game::Execute(_behaviours);
    _isExecuted = true;
}
void ComplexBehaviour::Interrupt() {
    if (!_isExecuted) game::Interrupt(_behaviours);
}

// ---- DelayBehaviour

void DelayBehaviour::Describe(Fields<DelayBehaviour>& fields) { fields("_delay", &DelayBehaviour::_delay); }
Task<> DelayBehaviour::Execute() {
    if (_isExecuted) co_return;
    _wait = CancelSource(GetRun());
    try {
        co_await Seconds(_delay, _wait.GetToken());
    } catch (const Cancelled&) {
        if (!_isExecuted) throw;  // else it was interrupted
    }
    _isExecuted = true;
}
void DelayBehaviour::Interrupt() {
    if (_isExecuted) return;
    _isExecuted = true;
    _wait.Cancel();
}

}  // namespace game
