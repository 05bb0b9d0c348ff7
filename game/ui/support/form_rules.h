#pragma once
// These rules say what a player may enter into the support form.
#include <string_view>

namespace game {

// This is the shape of an e-mail address. `\w` is any Unicode letter, decimal digit or connector punctuation.
// std::regex knows no Unicode and overflows the stack on long texts, so MatchesEmailPattern checks it by hand.
constexpr std::string_view EmailPattern = R"(^[\w-\.]+@([\w-]+\.)+[\w-]{2,4}$)";
bool MatchesEmailPattern(std::string_view text);

// Tells whether the text holds anything but white space, of which Unicode has more kinds than ASCII.
bool IsFilledIn(std::string_view text);

}  // namespace game
