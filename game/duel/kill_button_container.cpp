#include "game/duel/kill_button_container.h"

#include "engine/base/register.h"
#include "game/core/constants.h"
#include "game/duel/final_screens.h"
#include "game/duel/game_manager.h"
#include "game/services/scene_data/data_manager.h"
#include "game/tutorial/tutorial_manager.h"
#include "game/ui/button.h"

namespace game {

REGISTER(KillButtonContainer)
void KillButtonContainer::Describe(Fields<KillButtonContainer>& fields) {
    fields("_button", &KillButtonContainer::_button)("_finalScreen", &KillButtonContainer::_finalScreen);
    fields("_killPlayer", &KillButtonContainer::_killPlayer);
}

void KillButtonContainer::OnEnable() {
    UiElement::OnEnable();
    WhileEnabled(_button->OnButtonClick.Subscribe([this](Button&) { HandleButtonClick(); }));
}

void KillButtonContainer::HandleButtonClick() {
    if (!_tutorialManager->IsTutorialSequenceCompleted(Constants::GameTutorialSequenceId))
        _tutorialManager->CompleteTutorialSequence(Constants::GameTutorialSequenceId);
    auto* duel = _dataManager->GetData<Legacy::GameManager>(Legacy::GameManager::Id);
    if (!duel || duel->TryStopMatch()) _finalScreen->Show(!_killPlayer);
}

}  // namespace game
