#pragma once
// Any bytes as plain text (RFC 4648, with "=" at the end).
#include <optional>
#include <string>
#include <string_view>

namespace engine {

std::string ToBase64(std::string_view bytes);
// None when the text is no such text.
std::optional<std::string> FromBase64(std::string_view text);

}  // namespace engine
