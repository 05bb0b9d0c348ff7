#pragma once

#include "engine/scene/component.h"
#include "game/core/attributes/attributable.h"

namespace engine {
class Camera;
}

namespace game {

class DataManager;
class Joystick;

// The controller turns the direction of the registry's "Joystick" into a direction on the ground as the "Main Camera"
// sees it, and writes that into the unit's InputAxisAttribute in every frame.
class InputAxisController : public Component {
    REFLECTED(InputAxisController, Component)
    static void Describe(Fields<InputAxisController>& fields);

protected:
    void OnEnable() override;
    void OnUpdate() override;

private:
    void Construct(Needs needs) { needs(_dataManager); }

    Ref<IAttributable> _attributable;
    DataManager* _dataManager = nullptr;
    Ref<Camera> _mainCamera;
    Ref<Joystick> _joystick;
};

// The component marks the root of a scene in which units play. It has no behaviour.
class GameplayController : public Component {
    REFLECTED(GameplayController, Component)
};

}  // namespace game
