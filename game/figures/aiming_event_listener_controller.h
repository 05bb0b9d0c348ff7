/*
 * Declares a component that links the aiming events of the EventsManager to one object.
 */
#pragma once
#include "engine/scene/component.h"
#include "game/names.h"

namespace game {

class EventsManager;
struct AimingActiveEvent;

// Shows an object only while the player aims.
class AimingEventListenerController : public Component {
    REFLECTED(AimingEventListenerController, Component)
    static void Describe(Fields<AimingEventListenerController>& fields);

protected:
    void OnEnable() override;

private:
    void Construct(Needs needs) { needs(_eventsManager); }
    void OnEventExecute(const AimingActiveEvent& event);

    EventsManager* _eventsManager = nullptr;
    // Nothing sets its state on enabling, so it stays as it was until the first event comes.
    Ref<SceneObject> _toggledObject;
};

}  // namespace game
