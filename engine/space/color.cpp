/*
 * Converts colours from hex text and from hue, saturation and value, and rounds them to bytes.
 */
#include "engine/space/color.h"

#include <charconv>

#include "engine/base/fields.h"
#include "engine/space/math.h"

namespace engine {

constinit const ValueType ValueTypeFor<Color>::value = detail::Basic<Color>(Shape::Floats);

std::optional<Color> Color::FromHex(std::string_view text) {
    if (text.starts_with('#')) text.remove_prefix(1);
    if (text.size() != 6 && text.size() != 8) return std::nullopt;
    uint32_t bits = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), bits, 16);
    // Parsing stops at the first character that is no hex digit, so "12G456" is refused here.
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    // Six digits get full opacity: FF8000 becomes FF8000FF, or 255, 128, 0, 255.
    if (text.size() == 6) bits = bits << 8 | 0xFF;
    return ColorBytes(uint8_t(bits >> 24), uint8_t(bits >> 16), uint8_t(bits >> 8), uint8_t(bits));
}

Color Color::FromHsv(float hue, float saturation, float value) {
    const auto part = [&](float shift) {
        // A ramp over the hue circle, shifted for each channel. Hue 0 gives 2, 0 and 0, clamped to
        // pure red.
        const float away = std::abs(Repeat(hue + shift, 1) * 6 - 3) - 1;
        return value * (1 + saturation * (Clamp01(away) - 1));
    };
    return {part(0), part(2 / 3.f), part(1 / 3.f), 1};
}

ColorBytes::ColorBytes(const Color& color) {
    const auto byte = [](float part) { return uint8_t(std::lround(Clamp01(part) * 255)); };
    r = byte(color.r), g = byte(color.g), b = byte(color.b), a = byte(color.a);
}

}  // namespace engine
