#pragma once
#include "game/ui/framework/ui_element.h"

namespace engine {
class Label;
}

namespace game {

// Tells the player one thing.
class MessagePopupScreen : public AbstractScreen {
    REFLECTED(MessagePopupScreen, AbstractScreen)
    static void Describe(Fields<MessagePopupScreen>& fields);

public:
    void ShowMessage(std::string text);

private:
    Ref<Label> _mainText;
};

// This screen has no behaviour, and nothing in the game opens it.
class InputScreen : public AbstractScreen {
    REFLECTED(InputScreen, AbstractScreen)
};

}  // namespace game
