#pragma once
// These turn numbers into integers and into text, whatever the value and whatever the computer's language.
#include <cmath>
#include <concepts>
#include <cstdint>
#include <limits>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// Drops the fraction. What is too large for the type becomes its last value, NaN becomes 0.
template <std::integral I = int>
I ToInteger(double value) {
    constexpr I Lowest = std::numeric_limits<I>::min(), Highest = std::numeric_limits<I>::max();
    if (std::isnan(value)) return 0;
    if (value <= static_cast<double>(Lowest)) return Lowest;
    if (value >= static_cast<double>(Highest)) return Highest;
    return static_cast<I>(value);
}

// Returns the nearest integer. A half goes to the even one.
inline double Round(double value) { return std::nearbyint(value); }
template <std::integral I = int>
I RoundToInteger(double value) {
    return ToInteger<I>(Round(value));
}

// Players and logs see numbers like this. For whole numbers, use std::to_string.
//
// Returns the general form: at most 7 significant digits, no zeros at the end (0.1, 12.5, 1E+07).
std::string ToText(float value);
std::string ToText(double value);  // at most 15 digits
// Writes at least and at most so many decimals; a half goes away from zero. (4.5, 2, 2) gives 4.50, (4.5, 0, 2) 4.5.
std::string ToDecimals(float value, int least, int most);
std::string ToDecimals(double value, int least, int most);

// The whole text as a number, blanks around it and a sign allowed; none for anything else.
std::optional<int64_t> ParseInteger(std::string_view text);
std::optional<double> ParseNumber(std::string_view text);
// The number that a text begins with, which is taken off it.
std::optional<double> TakeNumber(std::string_view& text);

}  // namespace engine
