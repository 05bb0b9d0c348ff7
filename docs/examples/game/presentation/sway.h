#pragma once
#include "engine/scene/component.h"
#include "game/names.h"

namespace game {

// This component lets its object sway as if a light wind blew.
class Sway : public Component {
    REFLECTED(Sway, Component)  // Content can name the class.
    static void Describe(Fields<Sway>& fields);

protected:
    void OnUpdate() override;  // It runs in each frame. component.h lists all hooks.

private:
    float _angle = 4;    // The tilt to each side, in degrees.
    float _seconds = 2;  // The time of one swing there and back.
};

}  // namespace game
