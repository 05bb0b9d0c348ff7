#pragma once

namespace game {

// Whether players build a wall of their own between duels.
struct WallFeature {
    static bool IsEnabled() { return false; }
};

}  // namespace game
