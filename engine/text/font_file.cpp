/*
 * Walks three font folders with all their subfolders, in a fixed order, and returns the path of
 * the first file whose name matches.
 */
#include "engine/text/font_file.h"

#include <stdexcept>

#include "engine/content/content_folder.h"

namespace engine {

std::filesystem::path FindFontFile(const std::string& name) {
    std::string searched;
    for (const std::filesystem::path& folder :
         {GetContentFolder() / "fonts", std::filesystem::path("/usr/local/share/fonts"),
          std::filesystem::path("/usr/share/fonts")}) {
        // A folder that can't be opened yields an empty range, so the search goes on to the next.
        std::error_code ignored;
        for (const auto& entry : std::filesystem::recursive_directory_iterator(folder, ignored))
            if (entry.path().filename() == name) return entry.path();
        searched += (searched.empty() ? " in " : ", ") + folder.string();
    }
    throw std::runtime_error("there is no font file " + name + searched);
}

}  // namespace engine
