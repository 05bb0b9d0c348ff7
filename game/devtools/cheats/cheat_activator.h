#pragma once
#include <vector>

#include "engine/content/asset_reference.h"
#include "engine/scene/component.h"
#include "engine/tasks/task.h"
#include "game/names.h"

namespace engine {
class PushButton;
class TextInput;
}  // namespace engine

namespace game {

class Button;

// The activator unlocks the cheat menu for a tester who presses three hidden buttons in their order and then types the
// access code. It makes the menu only once that is unlocked, so players never pay for it.
class CheatActivator : public Component {
    REFLECTED(CheatActivator, Component)
    static void Describe(Fields<CheatActivator>& fields);

public:
    void Press(int index);
    void CheckPassword();

protected:
    void OnCreate() override;

private:
    static constexpr int GestureLength = 3;

    void ResetState() { _step = 0; }
    Task<> ShowPassChecker();
    void CreateScreen();

    std::vector<Ref<PushButton>> _buttons;
    Ref<SceneObject> _passCheckerWindow;
    Ref<TextInput> _passCheckerInput;
    Ref<Button> _passCheckerButton;
    Ref<PushButton> _cancelButton;
    AssetReference<SceneObject> _screen;  // It is made beside this object.
    float maxInterval = 0.5f;             // The most seconds between two presses.
    float maxTotalTime = 2;               // The most seconds from the first press to the last.

    int _step = 0;  // So many presses of the gesture are done.
    double _lastPress = 0, _startTime = 0;
    bool _hasScreen = false;
};

}  // namespace game
