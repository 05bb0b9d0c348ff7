#pragma once
// Numbers and texts as labels show them.
#include <string>
#include <string_view>

namespace game {

// The number in decimal. A text this short needs no allocation.
inline std::string GetString(int value) { return std::to_string(value); }
// Returns at most about four characters, rounded down: 999, 1.2k, 99.9k, 123M.
std::string ShortenToK(float value);
// Returns two decimals, with halves of a cent rounded to the even one: 4.50.
std::string FormatToPriceString(float value);
// Each run of blanks replaced.
std::string ReplaceSpace(std::string_view input, std::string_view replacement);

}  // namespace game
