#pragma once
// The hashes by which the wall screen and its preview notice a change of the wall.
#include <cstdint>

#include "game/wall_meta/wall_build_state.h"

namespace game {

// The sum wraps around at 32 bits.
inline int32_t HashStep(int32_t hash, int value) { return int32_t(uint32_t(hash) * 31 + uint32_t(value)); }

inline int32_t HashLevels(const WallBuildState& state) {
    int32_t hash = 17;
    for (const int level : state.Slots) hash = HashStep(hash, level);
    return hash;
}

}  // namespace game
