/*
 * Builds a row of buttons from barricade records, marks the selected one and stores its id in the
 * settings when the start button is pushed. Open makes the buttons, and each push comes back to
 * SelectBarricade with an index that is valid for both _buttons and _barricades. Locks are worked
 * out in Setup, so they change only when the buttons are built again. Open doesn't connect the
 * start button; that takes a call of SetUpPlayButton.
 */
#include "game/samples/older_menu/barricade_screen.h"

#include "engine/base/format.h"
#include "engine/base/register.h"
#include "engine/base/settings_store.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/controls.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/progression/arenas/arena_manager.h"

namespace game::Legacy {

void Barricade::Describe(Fields<Barricade>& fields) { FIELDS(_id, _image, _winsRequired, _levelRequired); }

// ---- the button

REGISTER(BarricadeButton)
void BarricadeButton::Describe(Fields<BarricadeButton>& fields) {
    FIELDS(_button, _selectionMark, _numberObject, _numberText, _requirementObject, _requirementText);
}

void BarricadeButton::Setup(const Barricade& barricade, int32_t index, BarricadeScreen& screen) {
    _numberText->SetText(std::to_string(index + 1));
    // The handler holds its own copy of the index and tests the screen's Ref before it calls the
    // screen.
    _onPushed = _button->OnPushed.Subscribe([screen = Ref<BarricadeScreen>(&screen), index] {
        if (screen) screen->SelectBarricade(index);
    });

    if (barricade._levelRequired >= 1) {
        // The stored number counts from 0 and the text from 1: a requirement of 2 stays locked at
        // a stored 1 and reads "Upgrade 3 level", and it opens at 2.
        const bool isLocked = _settingsStore->GetInt("ActiveTreeID") < barricade._levelRequired;
        ShowRequirement(isLocked ? Format("Upgrade {0} level", barricade._levelRequired + 1) : "");
    } else if (barricade._winsRequired >= 1) {
        // With 5 wins required and 3 achieved, 2 are missing; from 5 wins on, the text is empty
        // and the button unlocks.
        const int32_t missing = barricade._winsRequired - _arenaManager->GetPlayResults(true);
        ShowRequirement(missing > 0 ? Format("Required {0} more wins", missing) : "");
    } else {
        _button->SetInteractable(true);
    }
}

void BarricadeButton::ShowRequirement(const std::string& text) {
    const bool isLocked = !text.empty();
    _requirementObject->SetActive(isLocked);
    _numberObject->SetActive(!isLocked);
    if (isLocked) _requirementText->SetText(text);
    _button->SetInteractable(!isLocked);
}

void BarricadeButton::Select(bool isSelected) { _selectionMark->SetActive(isSelected); }

// ---- the screen

REGISTER(BarricadeScreen)
void BarricadeScreen::Describe(Fields<BarricadeScreen>& fields) {
    FIELDS(_closeButton, _startButton, _preview, _lockedSprite, _buttonContainer, _buttonTemplate);
}

void BarricadeScreen::Open(std::vector<Barricade> barricades) {
    GetObject().SetActive(true);
    _onClose = _closeButton->OnPushed.Subscribe([this] { Close(); });
    // The button stays off until something is selected, so an empty list leaves it off with the
    // locked sprite in the preview.
    _startButton->SetInteractable(false);
    _preview->SetSprite(_lockedSprite.Get());
    for (const auto& child : _buttonContainer->GetChildren()) child->Destroy();
    // The list must be empty before the loop below, which takes each new button's index from its
    // size.
    _buttons.clear();

    _barricades = std::move(barricades);
    for (const Barricade& barricade : _barricades) {
        SceneObject& object = SceneObject::Instantiate(_buttonTemplate->GetObject(), _buttonContainer.Get());
        auto* button = object.GetComponent<BarricadeButton>();
        button->Setup(barricade, static_cast<int32_t>(_buttons.size()), *this);
        _buttons.emplace_back(button);
    }
    if (!_barricades.empty()) SelectBarricade(0);
}

void BarricadeScreen::SelectBarricade(int32_t index) {
    // Every button is visited, so the old mark goes off in the same pass that sets the new one.
    for (int32_t i = 0; i < std::ssize(_buttons); ++i) _buttons[i]->Select(i == index);
    selectedIndex = index;
    _preview->SetSprite(_barricades.at(index)._image.Get());
    _startButton->SetInteractable(true);
}

void BarricadeScreen::SetUpPlayButton(std::function<void()> action) {
    // The choice is stored first, so the action already finds it in the settings.
    _onStart = _startButton->OnPushed.Subscribe([this, action = std::move(action)] {
        OnStartPressed();
        action();
    });
}

// What is stored is the record's own id, not its position in the list.
void BarricadeScreen::OnStartPressed() { _settingsStore->SetInt("Barricade", _barricades.at(selectedIndex)._id); }

void BarricadeScreen::Close() { GetObject().SetActive(false); }

}  // namespace game::Legacy
