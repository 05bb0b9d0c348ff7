#pragma once
// A button for developers that ends the duel at once, as a win or as a loss.
#include "game/ui/framework/ui_element.h"

namespace game {

class Button;
class TutorialManager;

namespace Legacy {
class FinalScreens;
}

class KillButtonContainer : public UiElement {
    REFLECTED(KillButtonContainer, UiElement)
    static void Describe(Fields<KillButtonContainer>& fields);

protected:
    void OnEnable() override;

private:
    void Construct(Needs needs) { needs(_tutorialManager); }
    void HandleButtonClick();

    Ref<Button> _button;
    Ref<Legacy::FinalScreens> _finalScreen;
    bool _killPlayer = false;  // the player loses

    TutorialManager* _tutorialManager = nullptr;
};

}  // namespace game
