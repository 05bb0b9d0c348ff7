#pragma once
// Any bytes as plain text (RFC 4648, with "=" at the end).
#include <optional>
#include <string>
#include <string_view>

namespace engine {

std::string ToBase64(std::string_view bytes);
// Returns none when the text isn't base64.
std::optional<std::string> FromBase64(std::string_view text);

}  // namespace engine
