/*
 * Switches between the tabs of the leagues screen and opens its info panel. Enabling the screen
 * closes all the tabs, connects the buttons and then opens the start tab through the same handler
 * that a click uses. The state of a button tells whether its tab is open.
 */
#include "game/screens/leagues/leagues_screen.h"

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "game/core/ids/constants.h"
#include "game/tutorial/tutorial_manager.h"
#include "game/ui/framework/ui_manager.h"

namespace game {

REGISTER(LeaguesScreen)
REGISTER(LeaguesTutorialScreen)

void LeaguesScreen::Tab::Describe(Fields<Tab>& fields) { FIELDS(button, panel); }
void LeaguesScreen::Describe(Fields<LeaguesScreen>& fields) {
    FIELDS(_selectButtons, _startButton, _infoButton, _closeButton, _infoPanel);
}

void LeaguesScreen::OnEnable() {
    AbstractScreen::OnEnable();
    // The check is made at each opening, so the tutorial comes back until its sequence is
    // completed.
    if (!_tutorialManager->IsTutorialSequenceCompleted(Constants::LeaguesTutorialSequenceId))
        _uiManager->ShowUiElement<LeaguesTutorialScreen>(UiLayers::Loading).Forget();

    CloseTabs();
    for (const Tab& tab : _selectButtons)
        WhileEnabled(tab.button->OnButtonClick.Subscribe([this](Button& clicked) { ButtonClickHandle(clicked); }));
    // CloseTabs has just made the listed buttons passive. A start button still active from the
    // last showing would make the handler return early and leave its panel closed.
    ButtonClickHandle(*_startButton);
    OnClick(_infoButton, &LeaguesScreen::OpenInfoHandle);
    OnClick(_closeButton, &LeaguesScreen::CloseInfoHandle);
    _infoPanel->SetActive(false);
}

void LeaguesScreen::CloseTabs() {
    for (const Tab& tab : _selectButtons) {
        tab.button->SetState(ButtonState::Passive);
        tab.panel->SetActive(false);
    }
}

void LeaguesScreen::ButtonClickHandle(Button& clicked) {
    // Closing and reopening the panel of the open tab would enable its components again and make
    // them refill it.
    if (clicked.GetState() == ButtonState::Active) return;
    CloseTabs();
    for (const Tab& tab : _selectButtons)
        if (tab.button == &clicked) tab.panel->SetActive(true);
    clicked.SetState(ButtonState::Active);
}

void LeaguesScreen::OpenInfoHandle() { _infoPanel->SetActive(true); }
void LeaguesScreen::CloseInfoHandle() { _infoPanel->SetActive(false); }

}  // namespace game
