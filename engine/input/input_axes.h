#pragma once
// The axes give keys, pointer and wheel as numbers, for scenes that are steered without a user interface.
#include <string_view>

#include "engine/input/input.h"

namespace engine {

class InputAxes {
public:
    InputAxes();  // It listens to the current application's input from now on.
    InputAxes(const InputAxes&) = delete;

    // "Horizontal" and "Vertical" are -1, 0 or 1, by the arrow keys or by W, A, S and D. "Mouse X" and "Mouse Y" are a
    // tenth of the pixels that the pointer has moved in this frame, and "Mouse ScrollWheel" is a tenth of the notches.
    // Any other name throws.
    float Get(std::string_view axis) const;

private:
    struct Motion {
        int64_t frame = 0;
        glm::vec2 pixels{0, 0};
        float notches = 0;
    };
    Motion GetMotion() const;  // of this frame

    const Input& _input;
    Motion _motion;
    Subscriptions _samples;
};

}  // namespace engine
