#pragma once
// The older menu's choice of a barricade. The choice is stored, but duels take their barricade from the arena.
#include <functional>
#include <vector>

#include "engine/scene/component.h"
#include "game/names.h"

namespace engine {
class Image;
class Label;
class PushButton;
class SettingsStore;
class Sprite;
}  // namespace engine

namespace game {
class ArenaManager;
}

namespace game::Legacy {

class BarricadeScreen;

struct Barricade {
    int32_t _id = 0;
    Ref<Sprite> _image{};
    int32_t _winsRequired = 0;   // in the present arena
    int32_t _levelRequired = 0;  // of the upgrade tree; where it is set, the wins don't count

    static void Describe(Fields<Barricade>& fields);
};

class BarricadeButton : public Component {
    REFLECTED(BarricadeButton, Component)
    static void Describe(Fields<BarricadeButton>& fields);

public:
    void Setup(const Barricade& barricade, int32_t index, BarricadeScreen& screen);
    void Select(bool isSelected);

private:
    void Construct(Needs needs) { needs(_arenaManager, _settingsStore); }
    void ShowRequirement(const std::string& text);  // An empty text unlocks the button.

    Ref<PushButton> _button;
    Ref<SceneObject> _numberObject, _requirementObject, _selectionMark;
    Ref<Label> _numberText, _requirementText;

    const ArenaManager* _arenaManager = nullptr;
    const SettingsStore* _settingsStore = nullptr;
    Subscription _onPushed;
};

class BarricadeScreen : public Component {
    REFLECTED(BarricadeScreen, Component)
    static void Describe(Fields<BarricadeScreen>& fields);

public:
    // Shows a button for each barricade and selects the first one.
    void Open(std::vector<Barricade> barricades);
    void SelectBarricade(int32_t index);
    // The start button stores the choice and then calls the action.
    void SetUpPlayButton(std::function<void()> action);
    void OnStartPressed();
    void Close();

private:
    void Construct(Needs needs) { needs(_settingsStore); }

    Ref<PushButton> _closeButton, _startButton;
    Ref<Image> _preview;
    Ref<Sprite> _lockedSprite;
    Ref<SceneObject> _buttonContainer;
    Ref<BarricadeButton> _buttonTemplate;

    SettingsStore* _settingsStore = nullptr;
    std::vector<Barricade> _barricades;
    std::vector<Ref<BarricadeButton>> _buttons;
    int32_t selectedIndex = 0;
    Subscription _onClose, _onStart;
};

}  // namespace game::Legacy
