#pragma once
#include <cstdint>
#include <optional>
#include <string_view>

namespace engine {

struct ValueType;
template <class M>
struct ValueTypeFor;

// Red, green, blue and opacity, 0 to 1. Content writes [r, g, b, a], "#RRGGBB" or a name (engine/content/palette.h).
struct Color {
    float r = 1, g = 1, b = 1, a = 1;

    static const Color White, Black, Clear;

    // "#RRGGBB" or "#RRGGBBAA", with or without the #; none for anything else.
    static std::optional<Color> FromHex(std::string_view text);
    // Hue, saturation and value, 0 to 1; the hue goes round.
    static Color FromHsv(float hue, float saturation, float value);

    Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }

    friend constexpr Color operator+(Color x, Color y) { return {x.r + y.r, x.g + y.g, x.b + y.b, x.a + y.a}; }
    friend constexpr Color operator-(Color x, Color y) { return {x.r - y.r, x.g - y.g, x.b - y.b, x.a - y.a}; }
    friend constexpr Color operator*(Color x, Color y) { return {x.r * y.r, x.g * y.g, x.b * y.b, x.a * y.a}; }
    friend constexpr Color operator*(Color x, float k) { return {x.r * k, x.g * k, x.b * k, x.a * k}; }
    friend constexpr bool operator==(const Color&, const Color&) = default;
};

inline constexpr Color Color::White{1, 1, 1, 1};
inline constexpr Color Color::Black{0, 0, 0, 1};
inline constexpr Color Color::Clear{0, 0, 0, 0};

// The same in a byte each, as vertices and textures hold it.
struct ColorBytes {
    uint8_t r = 255, g = 255, b = 255, a = 255;

    constexpr ColorBytes() = default;
    constexpr ColorBytes(uint8_t r, uint8_t g, uint8_t b, uint8_t a = 255) : r(r), g(g), b(b), a(a) {}
    ColorBytes(const Color& color);
    operator Color() const { return {r / 255.f, g / 255.f, b / 255.f, a / 255.f}; }

    friend constexpr bool operator==(const ColorBytes&, const ColorBytes&) = default;
};

template <>
struct ValueTypeFor<Color> {
    static const ValueType value;
};

}  // namespace engine
