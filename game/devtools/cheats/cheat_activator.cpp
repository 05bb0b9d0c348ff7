/*
 * Waits for a gesture on three buttons, then asks for a passcode and unlocks the cheats. Press
 * counts the steps and opens the password window after the last one, and CheckPassword compares
 * the input, turns the runtime mode on and makes the cheat screen. If that mode is already on when
 * the object is created, the screen is made at once and the gesture is left out.
 */
#include "game/devtools/cheats/cheat_activator.h"

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/waits.h"
#include "engine/ui/text_input.h"
#include "game/devtools/cheats/cheats_manager.h"
#include "game/devtools/debug_console.h"
#include "game/services/cheats/cheats_config.h"
#include "game/ui/buttons/button.h"

namespace game {

REGISTER(CheatActivator)
void CheatActivator::Describe(Fields<CheatActivator>& fields) {
    FIELDS(_buttons, _passCheckerWindow, _passCheckerInput, _passCheckerButton, _cancelButton, _screen, maxInterval,
           maxTotalTime);
}

void CheatActivator::OnCreate() {
    if (CheatsManager::RuntimeModeActive()) {
        CreateScreen();
        GetObject().SetActive(false);
        return;
    }
    // With too few buttons nothing is subscribed, not even the two buttons of the password window.
    if (_buttons.size() < GestureLength) return;
    for (int index = 0; index < std::ssize(_buttons); ++index)
        WhileAlive(_buttons[index]->OnPushed.Subscribe([this, index] { Press(index); }));
    WhileAlive(_passCheckerButton->OnButtonClick.Subscribe([this](Button&) { CheckPassword(); }));
    WhileAlive(_cancelButton->OnPushed.Subscribe([this] { _passCheckerWindow->SetActive(false); }));
}

void CheatActivator::Press(int index) {
    const double now = Clock::Current().GetRealTime();
    const bool isInTime = now - _lastPress <= maxInterval && now - _startTime <= maxTotalTime;
    // A press of button 0 after a mistake starts a new gesture: for 0, 1, 0 the third press resets
    // the step to 0, matches it and counts as the first.
    if (index != _step || !isInTime) ResetState();
    if (index != _step) return;

    if (_step == 0) _startTime = now;
    _lastPress = now;
    if (++_step < GestureLength) return;
    StartSequence(ShowPassChecker());
    ResetState();
}

Task<> CheatActivator::ShowPassChecker() {
    co_await EndOfFrame();
    _passCheckerWindow->SetActive(true);
    Log::Info("ShowPassChecker showed");
}

void CheatActivator::CheckPassword() {
    const std::string passcode = CheatsConfig::CheatsPasscode();
    // An empty passcode matches nothing, so the cheats stay locked even for an empty input.
    const bool isRight = !passcode.empty() && _passCheckerInput->GetText() == passcode;
    _passCheckerInput->SetText("");
    if (!isRight) return Log::Info("Cheat check failed");

    CheatsManager::SetRuntimeModeActive(true);
    _passCheckerWindow->SetActive(false);
    Log::Info("Cheat check succeded");
    DebugConsole::Start();
    CreateScreen();
}

void CheatActivator::CreateScreen() {
    // The flag is set only if there is a screen to load, and from then on further calls make
    // nothing.
    if (_screen && !std::exchange(_hasScreen, true)) SceneObject::Instantiate(_screen.Load(), GetObject().GetParent());
}

}  // namespace game
