#pragma once
#include <glm/vec2.hpp>
#include <string>

#include "engine/tasks/task.h"

namespace playtest {

// Taps this pixel, counted from the screen's lower left corner. It ends when the game has seen the finger leave.
engine::Task<> TapPixel(glm::vec2 pixel);
// Moves a finger until this thing of the scene is in the middle of the screen, for so many seconds at most, and lifts it.
engine::Task<> AimAt(std::string name, float seconds);

}  // namespace playtest
