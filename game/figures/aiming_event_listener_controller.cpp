/*
 * Copies the flag of each AimingActiveEvent to the active state of one object.
 */
#include "game/figures/aiming_event_listener_controller.h"

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "game/figures/aiming_events.h"
#include "game/services/events/events_manager.h"

namespace game {

REGISTER(AimingEventListenerController)
void AimingEventListenerController::Describe(Fields<AimingEventListenerController>& fields) { FIELDS(_toggledObject); }

void AimingEventListenerController::OnEnable() {
    // The subscription lasts only while the component is enabled; an event raised in between is
    // missed, and the object keeps its last state.
    WhileEnabled(_eventsManager->Subscribe<AimingActiveEvent>(
        [this](const AimingActiveEvent& event) { OnEventExecute(event); }));
}

void AimingEventListenerController::OnEventExecute(const AimingActiveEvent& event) {
    _toggledObject->SetActive(event.IsActive);
}

}  // namespace game
