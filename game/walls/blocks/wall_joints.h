#pragma once
// Where the joints of a course lie.
#include <vector>

#include "game/walls/blocks/wall_block_preset.h"

namespace game {

// A stretch along the wall.
struct WallStretch {
    float Start = 0, End = 0;

    float Length() const { return End - Start; }
};

// What decides the joints of one group of courses.
struct WallJointPattern {
    const WallBlockPreset* Preset = nullptr;  // may be none
    WallMaterial Material = WallMaterial::Wood;
    float Pitch = 1;         // the usual length of a piece
    int32_t SeedCourse = 0;  // Groups with the same one get the same joints.
    int32_t RowSpan = 1;     // the number of courses after which a staggered pattern alternates

    // The pieces of the interval, from left to right and without gaps. Only a single piece may be too short.
    std::vector<WallStretch> Cut(const WallStretch& interval) const;
    // The same pieces with their joints moved a little. An end of the interval that is free moves inward.
    std::vector<WallStretch> ShiftEnds(const std::vector<WallStretch>& pieces, const WallStretch& interval,
                                       bool isStartFree, bool isEndFree) const;
};

}  // namespace game
