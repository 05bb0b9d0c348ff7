#pragma once
// What a support report says about the system that the game runs on.
#include <string>
#include <string_view>

namespace engine {

std::string DescribeOperatingSystem();  // Such as "Linux 6.1.0 x86_64".
// Returns the English name of a Device::language, or "Unknown".
std::string_view GetLanguageName(std::string_view language);

}  // namespace engine
