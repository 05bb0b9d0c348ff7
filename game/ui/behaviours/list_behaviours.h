#pragma once
// Steps from which the lists of a whole screen are put together.
#include "game/ui/behaviours/behaviour.h"

namespace game {

class BehavioursController;
class UiElement;
class UiManager;

// Runs the main list of a controller as one step, so that several lists can share a passage. A failure in the passage is
// logged and ends only the passage.
class PassageBehaviour : public Behaviour {
    REFLECTED(PassageBehaviour, Behaviour)
    static void Describe(Fields<PassageBehaviour>& fields);

public:
    void Initialize(DataRef data) override;
    void Interrupt() override;

private:
    Task<> Run(CancelToken token) override;

    Ref<BehavioursController> _controller;
};

// Starts hiding an element, and doesn't wait until it is gone.
class HideElementBehaviour : public Behaviour {
    REFLECTED(HideElementBehaviour, Behaviour)
    static void Describe(Fields<HideElementBehaviour>& fields);

    void Construct(Needs needs) { needs(_uiManager); }
    void Finish() override;

    Ref<UiElement> _element;
    UiManager* _uiManager = nullptr;
};

}  // namespace game
