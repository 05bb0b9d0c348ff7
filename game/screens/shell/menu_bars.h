#pragma once
// The upper edge of the menu.
#include "game/ui/framework/ui_element.h"

namespace game {

class TopLevelScreen : public AbstractScreen {
    REFLECTED(TopLevelScreen, AbstractScreen)
};

// Bricks, or the player's power while there is no wall to build.
class TopScreen : public AbstractScreen {
    REFLECTED(TopScreen, AbstractScreen)
    static void Describe(Fields<TopScreen>& fields);

protected:
    void OnEnable() override;

private:
    Ref<SceneObject> _brickPanel, _powerPanel;
};

}  // namespace game
