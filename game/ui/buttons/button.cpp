#include "game/ui/buttons/button.h"

#include "engine/base/clock.h"
#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/label.h"
#include "game/core/localization/localization.h"
#include "game/services/touch/input_manager.h"

namespace game {

REGISTER(Button)
REGISTER(EnableDisableButton)
REGISTER(IndexButton)
REGISTER(ChangeLanguageButton)

// ---- Button

void Button::Describe(Fields<Button>& fields) { FIELDS(_defaultButtonState, _selectedStateObject, _isSelected); }

void Button::OnCreate() {
    if (_buttonState == ButtonState::None) _buttonState = _defaultButtonState;
}
void Button::OnEnable() {
    UiElement::OnEnable();
    _appearedAt = Clock::Current().GetUnscaledTime();
    _pressBeforeThat = _inputManager ? _inputManager->GetRecentPress() : std::nullopt;
    WhileEnabled(OnPointerClick.Subscribe([this] { OnButtonClick.Raise(*this); }));
}

bool Button::TakesPresses() const {
    constexpr double Moment = 0.4;  // seconds, which are enough for a slow double tap
    constexpr float Spread = 60;    // units; two taps seldom hit the same point
    if (!UiElement::TakesPresses()) return false;
    if (!_pressBeforeThat || Clock::Current().GetUnscaledTime() >= _appearedAt + Moment) return true;
    // The button may have moved since it appeared, as those of a popup that springs up do.
    const auto* rect = Cast<RectTransform>(&GetTransform());
    if (!rect) return true;
    const Rect area = rect->GetRect();
    return !Rect{area.min - Spread, area.max + Spread}.Contains(rect->ScreenToLocal(*_pressBeforeThat));
}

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
