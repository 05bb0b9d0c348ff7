#include "engine/content/content_folder.h"

namespace engine {

std::filesystem::path GetContentFolder() { return CONTENT_FOLDER; }

}  // namespace engine
