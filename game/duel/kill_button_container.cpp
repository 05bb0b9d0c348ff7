/*
 * Ends the running duel on a click and opens the final screen, as a win unless _killPlayer is set.
 */
#include "game/duel/kill_button_container.h"

#include "engine/base/register.h"
#include "game/core/ids/constants.h"
#include "game/duel/game_manager.h"
#include "game/duel/result/final_screens.h"
#include "game/services/scene_data/data_manager.h"
#include "game/tutorial/tutorial_manager.h"
#include "game/ui/buttons/button.h"

namespace game {

REGISTER(KillButtonContainer)
void KillButtonContainer::Describe(Fields<KillButtonContainer>& fields) { FIELDS(_button, _finalScreen, _killPlayer); }

void KillButtonContainer::OnEnable() {
    UiElement::OnEnable();
    WhileEnabled(_button->OnButtonClick.Subscribe([this](Button&) { HandleButtonClick(); }));
}

void KillButtonContainer::HandleButtonClick() {
    // The tutorial sequence is marked as completed before the duel is touched, so it stays
    // completed even when the match refuses to stop.
    if (!_tutorialManager->IsTutorialSequenceCompleted(Constants::GameTutorialSequenceId))
        _tutorialManager->CompleteTutorialSequence(Constants::GameTutorialSequenceId);
    auto* duel = _dataManager->GetData<Legacy::GameManager>(Legacy::GameManager::Id);
    // Without a duel the screen opens at once; a running one must agree to stop first.
    if (!duel || duel->TryStopMatch()) _finalScreen->Show(!_killPlayer);
}

}  // namespace game
