#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "game/names.h"

namespace game {

// This component switches a pointing hand off when its screen closes. An anchor that goes in the middle of its step is
// never deactivated, so the hand would otherwise come back with the pooled screen, long after the step.
class TutorialHand : public Component {
    REFLECTED(TutorialHand, Component)

protected:
    void OnDisable() override { GetObject().SetActive(false); }
};

REGISTER(TutorialHand)

}  // namespace game
