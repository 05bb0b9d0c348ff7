/*
 * Finds the "sprites" folder beside the program, or below the working directory when SDL gives no
 * base path.
 */
#include <SDL.h>

#include "engine/content/content_folder.h"

namespace engine {

std::filesystem::path GetSpritesFolder() {
    char* programs = SDL_GetBasePath();
    std::filesystem::path folder = std::filesystem::path(programs ? programs : ".") / "sprites";
    SDL_free(programs);
    return folder;
}

}  // namespace engine
