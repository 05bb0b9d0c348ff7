#pragma once
#include "engine/animation/animation.h"
#include "engine/scene/component.h"
#include "game/names.h"

namespace game {

// Stands on an animated object, and tells others of the events that its animations pass.
class AnimatorEventsListener : public Component, public IAnimationEventReceiver {
    REFLECTED(AnimatorEventsListener, Component, IAnimationEventReceiver)
public:
    Event<const AnimationEvent&> OnEvent;
    Event<const std::string&> OnEventReceived;  // its text, afterwards

    void ReceiveEvent(const AnimationEvent& event) override {
        OnEvent.Raise(event);
        OnEventReceived.Raise(event.text);
    }
};

}  // namespace game
