/*
 * Asks the tutorial manager on each enabling whether the sequence is completed, and if it isn't,
 * switches the object straight off again.
 */
#include "game/tutorial/hidden_until_tutorial.h"

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "game/tutorial/tutorial_manager.h"

namespace game {

REGISTER(HiddenUntilTutorial)
void HiddenUntilTutorial::Describe(Fields<HiddenUntilTutorial>& fields) { FIELDS(_sequenceId); }

void HiddenUntilTutorial::OnEnable() {
    if (!_tutorialManager->IsTutorialSequenceCompleted(_sequenceId)) GetObject().SetActive(false);
}

}  // namespace game
