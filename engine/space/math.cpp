/*
 * Compares floats, measures angles and makes gradient noise, which blends the slopes of the four
 * lattice points around a position.
 */
#include "engine/space/math.h"

#include <cstdint>
#include <limits>

namespace engine {

bool NearlyEqual(float a, float b) {
    const float larger = std::max(std::abs(a), std::abs(b));
    // The tolerance grows with the numbers; its tiny lower bound lets 0 equal 0 despite the strict
    // comparison.
    return std::abs(a - b) < std::max(1e-6f * larger, 8 * std::numeric_limits<float>::denorm_min());
}

float AngleBetween(const vec3& a, const vec3& b) {
    const float lengths = std::sqrt(glm::dot(a, a) * glm::dot(b, b));
    // Rounding can push the cosine just past 1, where acos would give NaN.
    return lengths < 1e-15f ? 0 : glm::degrees(std::acos(std::clamp(glm::dot(a, b) / lengths, -1.f, 1.f)));
}

namespace {

// The slope that the lattice point (x, y) has towards an offset from it: one of 8 directions.
float Slope(int32_t x, int32_t y, float dx, float dy) {
    uint32_t hash = uint32_t(x) * 0x9E3779B1u ^ uint32_t(y) * 0x85EBCA77u;
    hash ^= hash >> 15;
    hash *= 0x2C1B3C6Du;
    hash ^= hash >> 12;
    const float major = hash & 1 ? dx : dy;
    const float minor = hash & 1 ? dy : dx;
    // Three hash bits choose the main axis and both signs.
    return (hash & 2 ? -major : major) + (hash & 4 ? -minor : minor) * 0.5f;
}

// Level at 0 and 1, so neighbouring cells join smoothly.
float Fade(float t) { return t * t * t * (t * (t * 6 - 15) + 10); }

}  // namespace

float GradientNoise(float x, float y) {
    const float left = std::floor(x), bottom = std::floor(y);
    // Through int64_t, as a direct conversion is undefined for values beyond int32_t.
    const int32_t ix = int32_t(int64_t(left)), iy = int32_t(int64_t(bottom));
    const float dx = x - left, dy = y - bottom;
    const float u = Fade(dx);
    const float low = glm::mix(Slope(ix, iy, dx, dy), Slope(ix + 1, iy, dx - 1, dy), u);
    const float high = glm::mix(Slope(ix, iy + 1, dx, dy - 1), Slope(ix + 1, iy + 1, dx - 1, dy - 1), u);
    return Clamp01(0.5f + 0.66f * glm::mix(low, high, Fade(dy)));
}

}  // namespace engine
