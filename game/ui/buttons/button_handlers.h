#pragma once
// What buttons do without any code of their screen: their templates put these beside them.
#include "engine/base/call.h"
#include "engine/base/map.h"
#include "engine/ui/pointers.h"
#include "game/ui/behaviours/generic_behaviours.h"
#include "game/ui/buttons/button.h"
#include "game/ui/framework/ui_layers.h"

namespace game {

class ABTestManager;

class ButtonHandler : public Component {
    REFLECTED(ButtonHandler, Component)
    static void Describe(Fields<ButtonHandler>& fields);

protected:
    // Calls the reaction on every click of the button, until this handler is disabled.
    void WhenClicked(std::function<void()> reaction);

private:
    Ref<Interactable> _button;  // Without one, the handler takes that on the same object.
};

// Calls operations of other components: "_events": [ "#Screen:LoadingScreen.Close" ].
class EventInvokeButtonHandler : public ButtonHandler {
    REFLECTED(EventInvokeButtonHandler, ButtonHandler)
    static void Describe(Fields<EventInvokeButtonHandler>& fields);
    void OnEnable() override;
    void PointerUpHandle();

    std::vector<Call> _events;
};

class OpenScreenButtonHandler : public ButtonHandler {
    REFLECTED(OpenScreenButtonHandler, ButtonHandler)
    static void Describe(Fields<OpenScreenButtonHandler>& fields);
    void Construct(Needs needs) { needs(_uiManager); }
    void OnEnable() override;
    void PointerClickHandle();

    const Type* _screenType = nullptr;
    UiLayers _screenOrder = UiLayers::Popups;
    UiManager* _uiManager = nullptr;
};

// Opens another screen for the players who are in a test.
class OpenScreenABTestButtonHandler : public ButtonHandler {
    REFLECTED(OpenScreenABTestButtonHandler, ButtonHandler)
    static void Describe(Fields<OpenScreenABTestButtonHandler>& fields);
    void Construct(Needs needs) { needs(_uiManager, _abTestManager); }
    void OnEnable() override;
    void PointerClickHandle();

    const Type* _screenType = nullptr;
    const Type* _ABTestScreenType = nullptr;
    UiLayers _screenOrder = UiLayers::Popups;
    const Type* _boolABTestData = nullptr;  // the class of the test, an IBoolABTest; may be unset
    UiManager* _uiManager = nullptr;
    ABTestManager* _abTestManager = nullptr;
};

// Hides all elements of a class, on all layers. Without a class it hides the screen on which the button stands.
class HideScreenButtonHandler : public ButtonHandler {
    REFLECTED(HideScreenButtonHandler, ButtonHandler)
    static void Describe(Fields<HideScreenButtonHandler>& fields);
    void Construct(Needs needs) { needs(_uiManager); }
    void OnEnable() override;
    void PointerUpHandle();

    const Type* _screenType = nullptr;
    UiManager* _uiManager = nullptr;
};

// Plays the sound of a click.
class ButtonClickSound : public Component {
    REFLECTED(ButtonClickSound, Component)
    static void Describe(Fields<ButtonClickSound>& fields);
    void OnEnable() override;
    void OnButtonClick();

    Ref<Button> _button;  // Without one, it takes that on the same object.
};

// The same beside a control of the engine, such as a PushButton or a Toggle. It stands before that one, whose click may
// switch itself off.
class ControlClickSound : public Component, public IClickHandler {
    REFLECTED(ControlClickSound, Component, IClickHandler)
    void OnClick(PointerEvent& event) override;
};

// Gives the button that was pressed last the look Active, and the others the look NoCurrency.
class SwapButtonsHandler : public Component {
    REFLECTED(SwapButtonsHandler, Component)
    static void Describe(Fields<SwapButtonsHandler>& fields);
    void OnEnable() override;
    void PointerClickHandle(Button& clicked);

    std::vector<Ref<Button>> _buttons;
};

// Gives a button the look of its state, and another one while it is pressed.
class ButtonStateController : public Component {
    REFLECTED(ButtonStateController, Component)
    static void Describe(Fields<ButtonStateController>& fields);

public:
    void SetCurrentState();
    void SetPressedState();

protected:
    void OnEnable() override;

private:
    void Construct(Container& container);
    std::shared_ptr<ButtonStateBehaviour> GetStates() const;  // the steps of the present state, or none

    Ref<Button> _button;
    Map<ButtonState, std::shared_ptr<ButtonStateBehaviour>> _buttonStates;
    bool _isSkipEqualStep = false;  // a click that leaves the state alone doesn't begin its steps anew
    std::shared_ptr<ButtonStateBehaviour> _lastStates;
};

// Shows which version of the game this is.
class Version : public Component {
    REFLECTED(Version, Component)
    static void Describe(Fields<Version>& fields);
    void OnEnable() override;
    Ref<Label> _versionText;
};

}  // namespace game
