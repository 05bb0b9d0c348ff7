#pragma once
// The pad with which the player runs from side to side while he hides.
#include "engine/space/math.h"
#include "game/core/bootable_instance.h"

namespace game::Legacy {

class SquareJoystick : public BootableInstance {
    REFLECTED(SquareJoystick, BootableInstance)
public:
    bool FingerOnScreen = false;
    float JoystickActivity = 0;  // 0 to 1: how much the player moves it sideways

    vec2 Direction() const { return inputVector; }  // -1 to 1 on each axis

private:
    vec2 inputVector{0};
};

}  // namespace game::Legacy
