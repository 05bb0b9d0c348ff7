#pragma once
// The surface that the game is shown on. Positions on it are pixels from the lower left corner, y up, as everywhere in
// the game.
#include <glm/vec2.hpp>

namespace engine {

struct Screen {
    glm::ivec2 size{540, 960};  // pixels
    float dpi = 0;              // pixels an inch; 0 when the device doesn't tell
    glm::vec2 safeMin{0, 0};    // the area that no notch, rounded corner or system bar covers
    glm::vec2 safeMax{540, 960};
};

}  // namespace engine
