/*
 * Packs bytes into groups of 24 bits and writes each group as four digits, or collects the digits'
 * bits into bytes again.
 */
#include "engine/base/base64.h"

#include <cstdint>

namespace engine {

static constexpr std::string_view Digits = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

std::string ToBase64(std::string_view bytes) {
    std::string text;
    text.reserve((bytes.size() + 2) / 3 * 4);
    for (size_t i = 0; i < bytes.size(); i += 3) {
        const std::string_view part = bytes.substr(i, 3);
        uint32_t bits = 0;
        for (size_t j = 0; j < 3; ++j) bits = bits << 8 | (j < part.size() ? static_cast<uint8_t>(part[j]) : 0);
        // A part of n bytes fills n + 1 digits; "=" fills the rest, so "M" becomes "TQ==".
        for (size_t j = 0; j < 4; ++j) text += j <= part.size() ? Digits[bits >> (18 - 6 * j) & 63] : '=';
    }
    return text;
}

std::optional<std::string> FromBase64(std::string_view text) {
    if (text.size() % 4 != 0) return std::nullopt;
    // A third "=" stays and fails as an unknown digit.
    for (int i = 0; i < 2 && text.ends_with('='); ++i) text.remove_suffix(1);
    std::string bytes;
    bytes.reserve(text.size() / 4 * 3 + 2);
    uint32_t bits = 0;
    int count = 0;  // of the bits that make no byte yet
    for (const char digit : text) {
        const size_t value = Digits.find(digit);
        if (value == Digits.npos) return std::nullopt;
        bits = bits << 6 | static_cast<uint32_t>(value);
        count += 6;
        if (count < 8) continue;
        count -= 8;
        // Older bits remain above this byte, and the cast drops them.
        bytes += static_cast<char>(bits >> count);
    }
    return bytes;
}

}  // namespace engine
