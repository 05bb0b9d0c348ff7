/*
 * Hands work on to others: one step passes its data, run and interruption to a controller's main
 * list, the other asks the UI manager to hide an element.
 */
#include "game/ui/behaviours/list_behaviours.h"

#include "engine/base/log.h"
#include "engine/base/register.h"
#include "game/ui/behaviours/behaviours_controller.h"
#include "game/ui/framework/ui_manager.h"

namespace game {

REGISTER(PassageBehaviour)
void PassageBehaviour::Describe(Fields<PassageBehaviour>& fields) { FIELDS(_controller); }

void PassageBehaviour::Initialize(DataRef data) {
    Behaviour::Initialize(data);
    _controller->Initialize(std::move(data));
}

void PassageBehaviour::Interrupt() {
    if (!_isExecuted) _controller->Interrupt();
}

Task<> PassageBehaviour::Run(CancelToken) {
    try {
        // Awaits the list itself, because the controller's Execute forgets its task, and neither
        // the end nor an exception would arrive here.
        co_await game::Execute(_controller->GetBehaviours());
    } catch (const std::exception&) {
        Log::Exception(_controller->GetObject().GetPath());
    }
}

REGISTER(HideElementBehaviour)
void HideElementBehaviour::Describe(Fields<HideElementBehaviour>& fields) { FIELDS(_element); }

void HideElementBehaviour::Finish() { _uiManager->HideUiElement(_element.Get()); }

}  // namespace game
