#include "playtest/script/crash.h"

namespace playtest {

namespace fs = std::filesystem;

void EndWithoutSaving(const fs::path& saves, const std::function<void()>& endGame) {
    fs::create_directories(saves);  // The game may not have saved anything yet.
    const fs::path folder = fs::canonical(saves), kept = folder.native() + ".kept";
    fs::rename(folder, kept);
    fs::create_directory(folder);
    endGame();
    fs::remove_all(folder);
    fs::rename(kept, folder);
}

}  // namespace playtest
