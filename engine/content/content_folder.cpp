#include "engine/content/content_folder.h"

#include <stdexcept>

namespace engine {

std::filesystem::path GetContentFolder() {
    const std::filesystem::path folder = GetProgramFolder() / "content";
    if (!std::filesystem::is_directory(folder))
        throw std::runtime_error("The game's files are missing: there is no folder " + folder.string());
    return std::filesystem::canonical(folder);  // In a build it is a link to the folder of the checkout.
}

}  // namespace engine
