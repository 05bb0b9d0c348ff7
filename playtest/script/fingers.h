#pragma once
#include <glm/vec2.hpp>

#include "engine/tasks/task.h"

namespace playtest {

// Taps this pixel, counted from the screen's lower left corner. It ends when the game has seen the finger leave.
engine::Task<> TapPixel(glm::vec2 pixel);

}  // namespace playtest
