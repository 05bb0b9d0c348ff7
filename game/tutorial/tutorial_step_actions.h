#pragma once
// What the anchors of tutorials can do while their step is played.
#include "game/tutorial/tutorial_step_anchor.h"

namespace game {

// Shows something that isn't there otherwise.
class TutorialStepEnableObjects : public Object, public ITutorialStepBehavior {
    REFLECTED(TutorialStepEnableObjects, Object, ITutorialStepBehavior)
    static void Describe(Fields<TutorialStepEnableObjects>& fields);

public:
    void Activate() override;
    void Deactivate() override;

private:
    std::vector<Ref<SceneObject>> _objects;
    bool _autoDeactive = false;  // hides it after the step
};

}  // namespace game
