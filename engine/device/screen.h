#pragma once
// The surface that the game is shown on. Positions on it are pixels from its lower left corner, y up, as everywhere in
// the game.
#include <glm/vec2.hpp>

namespace engine {

struct Screen {
    glm::ivec2 size{540, 960};  // pixels
    glm::ivec2 corner{0, 0};    // where it begins in the window; only the window and the graphics driver need to know
    float dpi = 0;              // pixels an inch; 0 when the device doesn't tell
    glm::vec2 safeMin{0, 0};    // the area that no notch, rounded corner or system bar covers
    glm::vec2 safeMax{540, 960};
};

}  // namespace engine
