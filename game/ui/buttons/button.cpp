#include "game/ui/buttons/button.h"

#include "engine/base/clock.h"
#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/label.h"
#include "game/core/localization/localization.h"
#include "game/services/touch/input_manager.h"
#include "game/tutorial/tutor_screen.h"

namespace game {

REGISTER(Button)
REGISTER(EnableDisableButton)
REGISTER(IndexButton)
REGISTER(ChangeLanguageButton)

// ---- Button

void Button::Describe(Fields<Button>& fields) { FIELDS(_defaultButtonState, _selectedStateObject, _isSelected, _pays); }

void Button::OnCreate() {
    if (_buttonState == ButtonState::None) _buttonState = _defaultButtonState;
}
void Button::OnEnable() {
    UiElement::OnEnable();
    _appearedAt = Clock::Current().GetUnscaledTime();
    _pressBeforeThat = _inputManager ? _inputManager->GetRecentPress() : std::nullopt;
    _appearedIn = _inputManager ? _inputManager->GetSeries().number : 0;
    WhileEnabled(OnPointerClick.Subscribe([this] { OnButtonClick.Raise(*this); }));
}

void Button::OnDisable() {
    UiElement::OnDisable();
    if (_inputManager) _inputManager->ButtonGone(*this);
}

bool Button::TakesPresses() const {
    constexpr double Moment = 0.4;  // seconds, which are enough for a slow double tap
    if (!UiElement::TakesPresses()) return false;
    if (!_inputManager) return true;
    const double now = Clock::Current().GetUnscaledTime();
    const InputManager::Uncovering& uncovering = _inputManager->GetUncovering();
    if (now < _appearedAt + Moment && IsNear(_pressBeforeThat)) return false;
    if (now < uncovering.time + Moment && IsNear(uncovering.position)) return false;
    return !_pays || IsMeant() || !IsNear(_inputManager->GetRecentPress()) || IsLifted();
}

// Whether a press that belongs to the present series of taps was meant for this button, which costs something.
bool Button::IsMeant() const {
    constexpr double Look = 0.55;  // seconds, in which the player sees what he is about to press
    const InputManager::Series& series = _inputManager->GetSeries();
    if (series.only == this) return true;
    if (series.hasPaid || Clock::Current().GetUnscaledTime() < _inputManager->GetLastPressTime() + Look) return false;
    const bool hasAppearedHere = series.number == _appearedIn && IsNear(_pressBeforeThat);
    return hasAppearedHere || series.buttons == 0 || (series.buttons == 1 && series.button == this);
}

// The button may have moved since the press, as those of a popup that springs up do.
bool Button::IsNear(std::optional<vec2> press) const {
    const auto* rect = Cast<RectTransform>(&GetTransform());
    if (!press || !rect) return false;
    const Rect area = rect->GetRect();
    constexpr float Spread = InputManager::TapSpread;
    return Rect{area.min - Spread, area.max + Spread}.Contains(rect->ScreenToLocal(*press));
}

// A tutorial that has lifted the button wants it pressed next, though it may have appeared under the finger.
bool Button::IsLifted() const { return GetObject().GetComponentInParents<TutorScreen>(); }

void Button::SetState(ButtonState state) {
    _buttonState = state;
    OnButtonStateChanged.Raise();
}

void Button::Select() {
    if (_selectedStateObject) _selectedStateObject->SetActive(true);
    OnSelected.Raise(*this);
}
void Button::Deselect() {
    if (_selectedStateObject) _selectedStateObject->SetActive(false);
    OnDeselected.Raise(*this);
}

// ---- others

void EnableDisableButton::Describe(Fields<EnableDisableButton>& fields) { FIELDS(_object); }
void EnableDisableButton::OnEnable() {
    Button::OnEnable();
    _object->SetActive(false);
    WhileEnabled(OnPointerClick.Subscribe([this] { _object->SetActive(!_object->IsActive()); }));
}

void IndexButton::Describe(Fields<IndexButton>& fields) { FIELDS(_index, _active); }

void ChangeLanguageButton::Describe(Fields<ChangeLanguageButton>& fields) {
    FIELDS(_languageCode, _selected, _panel, _Value);
}
void ChangeLanguageButton::OnEnable() {
    Button::OnEnable();
    ShowWhetherSelected();
    _Value->SetText(Localization::GetTranslation("Meta.Language", _languageCode));
    WhileEnabled(OnPointerClick.Subscribe([this] {
        Localization::forcedLanguage() = _languageCode;
        Localization::SetLanguage(_languageCode);
        _panel->SetActive(false);
    }));
    WhileEnabled(Localization::languageChanged().Subscribe([this] { ShowWhetherSelected(); }));
}
void ChangeLanguageButton::ShowWhetherSelected() {
    _selected->SetActive(Localization::LanguageCode() == _languageCode);
}

}  // namespace game
