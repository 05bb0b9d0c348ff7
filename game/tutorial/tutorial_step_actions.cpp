#include "game/tutorial/tutorial_step_actions.h"

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"

namespace game {

REGISTER(TutorialStepEnableObjects)
void TutorialStepEnableObjects::Describe(Fields<TutorialStepEnableObjects>& fields) { FIELDS(_objects, _autoDeactive); }

void TutorialStepEnableObjects::Activate() {
    for (const auto& object : _objects) object->SetActive(true);
}
void TutorialStepEnableObjects::Deactivate() {
    if (!_autoDeactive) return;
    for (const auto& object : _objects) object->SetActive(false);
}

}  // namespace game
