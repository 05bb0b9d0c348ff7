/*
 * Connects buttons to reactions that need no screen code: opening or hiding screens, calling other
 * components, playing sounds and changing looks. The handlers subscribe in OnEnable through
 * WhileEnabled, so each enabling makes the subscriptions anew; ControlClickSound gets its clicks
 * through IClickHandler instead. Looks follow from states: SetState on a button raises
 * OnButtonStateChanged, and ButtonStateController answers by running the steps mapped to the new
 * state.
 */
#include "game/ui/buttons/button_handlers.h"

#include "engine/application.h"
#include "engine/base/register.h"
#include "engine/scene/container.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/controls.h"
#include "game/presentation/audio/audio_manager.h"
#include "game/services/ab_tests/ab_test_manager.h"
#include "game/ui/framework/ui_manager.h"

namespace game {

REGISTER(ButtonHandler)
REGISTER(EventInvokeButtonHandler)
REGISTER(OpenScreenButtonHandler)
REGISTER(OpenScreenABTestButtonHandler)
REGISTER(HideScreenButtonHandler)
REGISTER(ButtonClickSound)
REGISTER(ControlClickSound)
REGISTER(SwapButtonsHandler)
REGISTER(ButtonStateController)
REGISTER(Version)

void ButtonHandler::Describe(Fields<ButtonHandler>& fields) { FIELDS(_button); }
void ButtonHandler::WhenClicked(std::function<void()> reaction) {
    // The button found here is kept for later enablings. There must be one in the template or on
    // the object, since the next line dereferences it.
    if (!_button) _button = GetComponent<Interactable>();
    WhileEnabled(_button->OnPointerClick.Subscribe(std::move(reaction)));
}

void EventInvokeButtonHandler::Describe(Fields<EventInvokeButtonHandler>& fields) { FIELDS(_events); }
void EventInvokeButtonHandler::OnEnable() {
    WhenClicked([this] { PointerUpHandle(); });
}
void EventInvokeButtonHandler::PointerUpHandle() {
    // Loops over a copy of the calls, since one of them may destroy this handler, say along with
    // its screen, and _events with it.
    for (const Call& call : std::vector(_events)) call();
}

void OpenScreenButtonHandler::Describe(Fields<OpenScreenButtonHandler>& fields) { FIELDS(_screenType, _screenOrder); }
void OpenScreenButtonHandler::OnEnable() {
    WhenClicked([this] { PointerClickHandle(); });
}
// _screenType must be set, as it is dereferenced. The click doesn't wait until the screen is
// shown.
void OpenScreenButtonHandler::PointerClickHandle() { _uiManager->ShowUiElement(_screenOrder, *_screenType).Forget(); }

void OpenScreenABTestButtonHandler::Describe(Fields<OpenScreenABTestButtonHandler>& fields) {
    FIELDS(_screenType, _ABTestScreenType, _screenOrder, _boolABTestData);
}
void OpenScreenABTestButtonHandler::OnEnable() {
    WhenClicked([this] { PointerClickHandle(); });
}
void OpenScreenABTestButtonHandler::PointerClickHandle() {
    // Only the chosen type is dereferenced, so _ABTestScreenType matters only while the test is
    // on.
    const Type& screen = _abTestManager->IsOn(_boolABTestData) ? *_ABTestScreenType : *_screenType;
    _uiManager->ShowUiElement(_screenOrder, screen).Forget();
}

void HideScreenButtonHandler::Describe(Fields<HideScreenButtonHandler>& fields) { FIELDS(_screenType); }
void HideScreenButtonHandler::OnEnable() {
    WhenClicked([this] { PointerUpHandle(); });
}
void HideScreenButtonHandler::PointerUpHandle() {
    // Returns here, so that the button's own screen isn't hidden as well when a class is given.
    if (_screenType) return _uiManager->HideAllUiElement(*_screenType);
    _uiManager->HideUiElement(GetObject().GetComponentInParents<AbstractScreen>());
}

void ButtonClickSound::Describe(Fields<ButtonClickSound>& fields) { FIELDS(_button); }
void ButtonClickSound::OnEnable() {
    if (!_button) _button = GetComponent<Button>();
    WhileEnabled(_button->OnButtonClick.Subscribe([this](Button&) { OnButtonClick(); }));
}
void ButtonClickSound::OnButtonClick() { Legacy::AudioManager::Play("UI_ButtonClick"); }

void ControlClickSound::OnClick(PointerEvent&) {
    // A control that takes no presses at the moment stays silent.
    if (GetComponent<Control>()->TakesPresses()) Legacy::AudioManager::Play("UI_ButtonClick");
}

// ---- SwapButtonsHandler

void SwapButtonsHandler::Describe(Fields<SwapButtonsHandler>& fields) { FIELDS(_buttons); }
void SwapButtonsHandler::OnEnable() {
    for (const auto& button : _buttons)
        WhileEnabled(button->OnButtonClick.Subscribe([this](Button& clicked) { PointerClickHandle(clicked); }));
}
// In a group of A, B and C, a click on B sets A and C to NoCurrency and then B to Active. SetState
// raises its event even for an unchanged state, so each click makes all the buttons announce their
// looks again.
void SwapButtonsHandler::PointerClickHandle(Button& clicked) {
    for (const auto& button : _buttons)
        if (button != &clicked) button->SetState(ButtonState::NoCurrency);
    clicked.SetState(ButtonState::Active);
}

// ---- ButtonStateController

void ButtonStateController::Describe(Fields<ButtonStateController>& fields) {
    FIELDS(_button, _buttonStates, _isSkipEqualStep);
    fields.Call<&ButtonStateController::SetCurrentState>("SetCurrentState");
    fields.Call<&ButtonStateController::SetPressedState>("SetPressedState");
}
void ButtonStateController::Construct(Container& container) {
    // Every entry of the map needs its steps, since they are dereferenced here and in OnEnable
    // without a check.
    for (const auto& [state, steps] : _buttonStates) container.Inject(*steps);
}

std::shared_ptr<ButtonStateBehaviour> ButtonStateController::GetStates() const {
    const auto* found = _buttonStates.Find(_button->GetState());
    return found ? *found : nullptr;
}

void ButtonStateController::OnEnable() {
    // The button has to be settled before GetStates, which reads its state.
    if (!_button) _button = GetComponent<Button>();
    // Prepares the steps of all states before running those of the present one, because preparing
    // can reset what a step has shown. The first run doesn't go through SetCurrentState, where
    // _isSkipEqualStep could suppress it after a second enabling.
    for (const auto& [state, steps] : _buttonStates) steps->Initialize(nullptr);
    _lastStates = GetStates();
    if (_lastStates) _lastStates->Execute().Forget();
    WhileEnabled(_button->OnButtonStateChanged.Subscribe([this] { SetCurrentState(); }));
    WhileEnabled(_button->OnPointerUp.Subscribe([this] { SetCurrentState(); }));
    WhileEnabled(_button->OnPointerClick.Subscribe([this] { SetCurrentState(); }));
    WhileEnabled(_button->OnPointerDown.Subscribe([this] { SetPressedState(); }));
}

void ButtonStateController::SetCurrentState() {
    const auto states = GetStates();
    // Compares the steps, not the states: two states without an entry both give null and count as
    // equal, so going from one to the other does nothing here.
    if (_isSkipEqualStep && states == _lastStates) return;
    // The old steps are interrupted before the new ones start, as both may drive the same
    // elements.
    if (_lastStates) _lastStates->Interrupt();
    _lastStates = states;
    if (states) states->Execute().Forget();
}
// Leaves _lastStates alone, so the next SetCurrentState still knows which steps to interrupt.
void ButtonStateController::SetPressedState() {
    if (const auto states = GetStates()) states->ExecutePressed().Forget();
}

// ---- Version

void Version::Describe(Fields<Version>& fields) { FIELDS(_versionText); }
void Version::OnEnable() { _versionText->SetText("v" + Application::Current().settings.version); }

}  // namespace game
