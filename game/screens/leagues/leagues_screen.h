#pragma once
#include "engine/base/map.h"
#include "game/ui/buttons/button.h"

namespace game {

class TutorialManager;

// The screen of the leagues tab. Each of its own tabs shows a panel, whose components fill it when they are enabled.
class LeaguesScreen : public AbstractScreen {
    REFLECTED(LeaguesScreen, AbstractScreen)
    static void Describe(Fields<LeaguesScreen>& fields);

protected:
    void OnEnable() override;

private:
    struct Tab {
        Ref<Button> button;
        Ref<SceneObject> panel;

        static void Describe(Fields<Tab>& fields);
    };

    void Construct(Needs needs) { needs(_tutorialManager); }
    void CloseTabs();
    void ButtonClickHandle(Button& clicked);
    void OpenInfoHandle();
    void CloseInfoHandle();

    std::vector<Tab> _selectButtons;
    Ref<Button> _startButton;  // The screen opens with the tab of this button.
    Ref<Button> _infoButton, _closeButton;
    Ref<SceneObject> _infoPanel;

    TutorialManager* _tutorialManager = nullptr;
};

// The leagues screen shows this one above itself until the leagues' tutorial is completed.
class LeaguesTutorialScreen : public AbstractScreen {
    REFLECTED(LeaguesTutorialScreen, AbstractScreen)
};

}  // namespace game
