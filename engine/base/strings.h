#pragma once
#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Returns the text without the white space at its two ends.
constexpr std::string_view Trim(std::string_view text) {
    constexpr std::string_view WhiteSpace = " \t\n\v\f\r";
    const size_t first = text.find_first_not_of(WhiteSpace);
    return first == text.npos ? std::string_view() : text.substr(first, text.find_last_not_of(WhiteSpace) + 1 - first);
}

// Tells whether the text is empty or only white space.
constexpr bool IsBlank(std::string_view text) { return Trim(text).empty(); }

// Returns the pieces between the separators, also the empty ones.
inline std::vector<std::string_view> Split(std::string_view text, char separator) {
    std::vector<std::string_view> pieces;
    for (size_t begin = 0, end = 0; begin <= text.size(); begin = end + 1) {
        end = std::min(text.find(separator, begin), text.size());
        pieces.push_back(text.substr(begin, end - begin));
    }
    return pieces;
}

inline std::string Join(const std::vector<std::string>& parts, std::string_view separator) {
    std::string text;
    for (const std::string& part : parts) text.append(&part == parts.data() ? "" : separator).append(part);
    return text;
}

}  // namespace engine
