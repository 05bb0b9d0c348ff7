#pragma once
// The upper edge of the menu.
#include "game/ui/framework/ui_element.h"

namespace engine {
class Label;
}

namespace game {

class EquipmentsManager;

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

// What the player's equipment makes him worth.
class PlayerPowerLabel : public Component {
    REFLECTED(PlayerPowerLabel, Component)
    static void Describe(Fields<PlayerPowerLabel>& fields);

protected:
    void OnEnable() override;

private:
    void Construct(Needs needs) { needs(_equipmentsManager); }
    void Show();

    Ref<Label> _label;
    EquipmentsManager* _equipmentsManager = nullptr;
};

}  // namespace game
