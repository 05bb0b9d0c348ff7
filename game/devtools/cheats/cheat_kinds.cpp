/*
 * Gives each kind of cheat its saved value and its control on the debug page. The setters of the
 * switch, the slider and the multiple choice work alike: they store the value, apply it through
 * the cheat's own method and then tell the listeners. Values of all kinds are stored as floats in
 * the settings store.
 */
#include "game/devtools/cheats/cheat_kinds.h"

#include "engine/application.h"
#include "engine/base/numbers.h"
#include "engine/base/register.h"
#include "engine/base/settings_store.h"
#include "engine/ui/sprite.h"
#include "game/publisher_sdk/debug_screen.h"

namespace game {

REGISTER(OneShotCheat)
void OneShotCheat::Describe(Fields<OneShotCheat>& fields) { FIELDS(Icon); }

void OneShotCheat::CreateKelvaraDebugView(Screen& screen) {
    // The callback holds `this`, so the cheat must outlive the button.
    screen.Button(CheatName(), [this] { Guard([this] { Use(); }); });
}

REGISTER(CheatSavable)
void CheatSavable::Describe(Fields<CheatSavable>& fields) { FIELDS(_cheatSaveKey); }

float CheatSavable::FloatValue() const {
    // The key is all that separates one cheat's value from another's, so two cheats with the same
    // key share it.
    return Application::Current().settingsStore->GetFloat(std::string(PrefsPrefix) + _cheatSaveKey);
}

int CheatSavable::IntValue() const { return ToInteger(FloatValue()); }

void CheatSavable::Store(float value) {
    Application::Current().settingsStore->SetFloat(std::string(PrefsPrefix) + _cheatSaveKey, value);
}

REGISTER(ToggleCheat)

void ToggleCheat::SetActive(bool isOn) {
    // Stored first and announced last, so listeners find the new value both saved and applied.
    Store(isOn);
    Toggle(isOn);
    OnToggled.Raise(isOn);
}

// A switch on the debug page holds only until the next start.
void ToggleCheat::CreateKelvaraDebugView(Screen& screen) {
    // Calls Toggle directly, so nothing is stored and OnToggled isn't raised.
    screen.Toggle(CheatName(), BoolValue(), [this](bool isOn) { Guard([&] { Toggle(isOn); }); });
}

REGISTER(CheatSlider)

void CheatSlider::SetValue(float value) {
    Store(value);
    ValueChange(value);
    OnValueChanged.Raise(value);
}

REGISTER(CheatMultiToggle)

void CheatMultiToggle::SetCurrentIndex(int index) {
    // The store takes floats; IntValue turns the number back into an index.
    Store(static_cast<float>(index));
    IndexChage(index);
    OnValueChanged.Raise(index);
}

REGISTER(CheatDropdown)
REGISTER(CheatDropdownWithNumber)
void CheatDropdownWithNumber::Describe(Fields<CheatDropdownWithNumber>& fields) { FIELDS(Amount); }
REGISTER(CheatDoubleDropdownWithNumber)
REGISTER(GroupCheat)

}  // namespace game
