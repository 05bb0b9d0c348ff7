#pragma once
#include "engine/scene/component.h"
#include "game/names.h"

namespace game {

// Lets a developer feel each haptic pattern on a phone.
class VibrationTest : public Component {
    REFLECTED(VibrationTest, Component)
public:
    // The patterns are numbered from 0 in the order of Haptic::Impact. Other numbers do nothing.
    void TestVibration(int caseValue);
};

}  // namespace game
