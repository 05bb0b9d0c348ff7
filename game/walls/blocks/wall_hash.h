#pragma once
// Every chance in the look of a wall comes from this hash of places, courses and columns, so that a wall looks the same
// each time it is built.
#include <cstdint>

#include "engine/base/numbers.h"

namespace game::WallHash {

// Products and sums that wrap around.
constexpr int32_t Times(int32_t a, int32_t b) { return static_cast<int32_t>(uint32_t(a) * uint32_t(b)); }
constexpr int32_t Plus(int32_t a, int32_t b) { return static_cast<int32_t>(uint32_t(a) + uint32_t(b)); }

// The factors that keep a column or a place apart from a course in one seed.
inline constexpr int32_t PlaceFactor = 73856093;
inline constexpr int32_t CourseFactor = 19349663;

// A place along the wall as it enters a seed, and a point of its face, which is rounded to centimetres.
inline int32_t PlaceSeed(float x) { return engine::RoundToInteger(x * 10000); }
inline int32_t PointSeed(float x, float y) {
    return engine::RoundToInteger(x * 100) + engine::RoundToInteger(y * 100) * 7919;
}

// An integer hash with arithmetic shifts.
constexpr int32_t Mix(int32_t x, int32_t salt = 61) {
    x = Times(x ^ salt ^ (x >> 16), 9);
    x = Times(x ^ (x >> 4), 0x27D4EB2D);
    return x ^ (x >> 15);
}

// The same, but never negative.
constexpr int32_t Hash(int32_t x) { return Mix(x) & 0x7FFFFFFF; }

// Returns -1 to 1, by the lowest ten bits.
constexpr float SignedSeed(int32_t seed) { return static_cast<float>(seed & 1023) / 511.5f - 1; }

}  // namespace game::WallHash
