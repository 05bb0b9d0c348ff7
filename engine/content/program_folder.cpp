/*
 * Finds the program's own folder through SDL, and the sprites folder in it.
 */
#include <SDL.h>

#include "engine/content/content_folder.h"

namespace engine {

std::filesystem::path GetProgramFolder() {
    char* const path = SDL_GetBasePath();
    const std::filesystem::path folder = path ? path : ".";
    // The path holds its own copy of the text by now.
    SDL_free(path);
    return folder;
}

std::filesystem::path GetSpritesFolder() { return GetProgramFolder() / "sprites"; }

}  // namespace engine
