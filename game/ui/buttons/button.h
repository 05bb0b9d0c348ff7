#pragma once
// What the player presses. A state is only a look: whoever owns the button sets it, and decides what a click means then.
//
// A button that appears where a finger has just pressed, or comes to light there, takes no press for a moment: the second
// tap of a quick double tap was meant for what was there before.
//
// A button that costs something is stricter in a series of taps at one place. It takes a press if the series began on it
// and has pressed no other button since. It also takes one that comes at least 0.55 s after the last press, if nothing has
// been paid in this series, and either the button has appeared under the finger meanwhile or the series has pressed no
// other button. A press that pays begins a new series.
#include <optional>

#include "game/ui/framework/ui_element.h"
#include "game/ui/widgets/selectables_handler.h"

namespace engine {
class Label;
}

namespace game {

class InputManager;

enum class ButtonState : int32_t {
    None = -1,
    Active = 0,      // chosen, or ready
    Lock = 1,        // not allowed yet
    NoCurrency = 2,  // the player can't afford it
    Passive = 3,     // not chosen
};

class Button : public UiElement, public ISelectable {
    REFLECTED(Button, UiElement, ISelectable)
    static void Describe(Fields<Button>& fields);

public:
    Event<> OnButtonStateChanged;  // also when the same state is set again
    Event<Button&> OnButtonClick;

    ButtonState GetState() const { return _buttonState; }
    void SetState(ButtonState state);
    bool TakesPresses() const override;
    bool IsButton() const override { return true; }
    bool Pays() const override { return _pays; }

    bool IsSelected() const override { return _isSelected; }
    void Select() override;
    void Deselect() override;

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void Construct(Needs needs) { needs.IfThere(_inputManager); }
    bool IsNear(std::optional<vec2> press) const;
    bool IsLifted() const;
    bool IsMeant() const;

    InputManager* _inputManager = nullptr;
    ButtonState _defaultButtonState = ButtonState::Active;
    Ref<SceneObject> _selectedStateObject;  // seen while the button is selected
    bool _isSelected = false;               // its group begins with this button selected
    bool _pays = false;                     // A press may cost coins, gems, bricks, money or the time of a video.
    ButtonState _buttonState = ButtonState::None;
    double _appearedAt = 0;                // unscaled
    int _appearedIn = 0;                   // this series of taps
    std::optional<vec2> _pressBeforeThat;  // screen pixels
};

// Shows an object with one press and hides it with the next.
class EnableDisableButton : public Button {
    REFLECTED(EnableDisableButton, Button)
    static void Describe(Fields<EnableDisableButton>& fields);

protected:
    void OnEnable() override;

private:
    Ref<SceneObject> _object;
};

class IndexButton : public Button {
    REFLECTED(IndexButton, Button)
    static void Describe(Fields<IndexButton>& fields);

public:
    int Index() const { return _index; }
    SceneObject* Active() const { return _active.Get(); }

private:
    int _index = 0;
    Ref<SceneObject> _active;
};

// Lets the player choose a language; it is named in that language.
class ChangeLanguageButton : public Button {
    REFLECTED(ChangeLanguageButton, Button)
    static void Describe(Fields<ChangeLanguageButton>& fields);

protected:
    void OnEnable() override;

private:
    void ShowWhetherSelected();

    std::string _languageCode;
    Ref<SceneObject> _selected;  // the mark, seen while this is the game's language
    Ref<SceneObject> _panel;     // closes when the language is chosen
    Ref<Label> _Value;
};

}  // namespace game
