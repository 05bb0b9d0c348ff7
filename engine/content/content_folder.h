#pragma once
#include <filesystem>

namespace engine {

// Everything that the game reads lies beside the program, so that the folder can be moved and copied.
std::filesystem::path GetProgramFolder();
// The authored files. The error for a missing folder names it.
std::filesystem::path GetContentFolder();
// The pictures that the build has drawn from content/sprites.
std::filesystem::path GetSpritesFolder();

}  // namespace engine
