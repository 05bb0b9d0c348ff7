#pragma once
#include <filesystem>

namespace engine {

// Where the authored files of this build are.
std::filesystem::path GetContentFolder();

}  // namespace engine
