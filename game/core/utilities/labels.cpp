/*
 * Formats numbers for labels and replaces blanks in texts.
 */
#include "game/core/utilities/labels.h"

#include <cmath>

#include "engine/base/numbers.h"
#include "game/names.h"

namespace game {

std::string ShortenToK(float value) {
    // Negative numbers and NaN also take this path, without a suffix.
    if (!(value >= 1000)) return GetString(ToInteger(value));
    constexpr std::string_view Suffixes = "kMBT";
    double number = value / 1000.0;
    size_t suffix = 0;
    // Stops at the last suffix, so still larger numbers just get more digits before the T.
    for (; number >= 1000 && suffix + 1 < Suffixes.size(); ++suffix) number /= 1000;
    // Cuts instead of rounding: 1290 becomes 1.2k and 123456 becomes 123k.
    number = number < 100 ? std::floor(number * 10) / 10 : std::floor(number);
    return ToDecimals(number, 0, 1) + Suffixes[suffix];
}

std::string FormatToPriceString(float value) { return ToDecimals(std::nearbyint(value * 100) / 100, 2, 2); }

std::string ReplaceSpace(std::string_view input, std::string_view replacement) {
    constexpr std::string_view Blanks = " \t\n\v\f\r";
    std::string text;
    for (size_t at = 0; at < input.size();) {
        const size_t blank = std::min(input.find_first_of(Blanks, at), input.size());
        text += input.substr(at, blank - at);
        if (blank == input.size()) break;
        text += replacement;
        // Skips the whole run, so "a  b " with "_" becomes "a_b_".
        at = std::min(input.find_first_not_of(Blanks, blank), input.size());
    }
    return text;
}

}  // namespace game
