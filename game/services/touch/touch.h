#pragma once
// One of the player's fingers on the screen, and what it touches. The mouse is finger 0.
#include "engine/input/input.h"
#include "engine/space/math.h"
#include "game/names.h"

namespace game {

class Interactable;

// Positions are pixels from the lower left corner.
struct Touch {
    bool contact = false;
    vec2 currentPosition{0};
    vec2 initPosition{0};   // of the press
    vec2 finalPosition{0};  // of the last release
    vec2 delta{0};          // since the sample before
    vec2 absoluteDelta{0};  // since the press
    float pressure = 0;     // 0: the device doesn't tell
};

struct InputData {
    FingerSample pointer;
    Touch touch;
    Ref<Interactable> interactable;  // that this is about, or none
};

}  // namespace game
