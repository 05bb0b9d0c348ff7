#pragma once
#include <filesystem>

namespace engine {

// Where the authored files of this build are.
std::filesystem::path GetContentFolder();
// Where the build has put the pictures that it has drawn from content/sprites.
std::filesystem::path GetSpritesFolder();

}  // namespace engine
