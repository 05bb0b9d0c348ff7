#pragma once
#include <cstdint>

namespace game::Legacy {

// How much of the hiding opponent the player sees.
enum class VisibleLevel : int32_t { Hidden, PartiallyVisible, FullyVisible };

}  // namespace game::Legacy
