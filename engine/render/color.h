#pragma once
// Colours. Authored and computed ones are glm::vec4 (red, green, blue, alpha; 0..1 as on the screen); vertices and
// pixels hold eight bits a channel.
#include <algorithm>
#include <cstdint>
#include <glm/vec4.hpp>

namespace engine {

struct Color32 {
    uint8_t r = 255, g = 255, b = 255, a = 255;

    constexpr Color32() = default;
    constexpr Color32(uint8_t red, uint8_t green, uint8_t blue, uint8_t alpha = 255)
        : r(red), g(green), b(blue), a(alpha) {}
    // Rounds; values outside 0..1 count as the nearer end.
    explicit Color32(const glm::vec4& color)
        : r(ToByte(color.r)), g(ToByte(color.g)), b(ToByte(color.b)), a(ToByte(color.a)) {}

    explicit operator glm::vec4() const { return glm::vec4(r, g, b, a) / 255.0f; }
    friend constexpr bool operator==(Color32, Color32) = default;

private:
    static uint8_t ToByte(float value) {
        return static_cast<uint8_t>(value > 0 ? std::min(value, 1.0f) * 255 + 0.5f : 0.0f);
    }
};

}  // namespace engine
