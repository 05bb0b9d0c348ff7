#pragma once
#include <filesystem>
#include <string>

namespace engine {

// Searches content/fonts and the system's font folders. It throws when none has a file of this name.
std::filesystem::path FindFontFile(const std::string& name);

}  // namespace engine
