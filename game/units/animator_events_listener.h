#pragma once
#include "engine/animation/animation.h"
#include "engine/scene/component.h"
#include "game/names.h"

namespace game {

// On an animated object: tells others what its animations pass.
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
