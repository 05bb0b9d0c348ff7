#pragma once
// What the game can ask about the machine that it runs on.
#include <filesystem>
#include <string>

namespace engine {

// These defaults are what a run without a window sees: it is the same on every machine.
struct Device {
    std::string model = "Test phone";  // as its maker calls it
    std::string language = "en";       // of the system: two letters, or "zh-Hant" for traditional Chinese

    static Device FindOut();
};

// Where the user's programs keep their data: "~/.local/share/parapet" for "parapet", or below XDG_DATA_HOME.
std::filesystem::path GetDataFolder(const std::string& program);

}  // namespace engine
