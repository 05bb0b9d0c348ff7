#pragma once
// What the command line asks for.
#include <cstdint>
#include <filesystem>
#include <glm/vec2.hpp>
#include <optional>
#include <string>

#include "engine/base/date_time.h"

struct Options {
    bool help = false;
    bool checkContent = false;
    bool headless = false;
    bool log = false;
    bool draw = false;              // every frame, even without a window
    std::optional<double> seconds;  // of game time
    std::optional<engine::DateTime> date;
    std::optional<uint64_t> seed;
    glm::ivec2 size{540, 960};  // of the window or of a picture, pixels
    bool hasSize = false;       // it was asked for
    int notch = 0;              // pixels at the upper edge that a phone's camera would take
    std::string show;           // a template of content that takes the place of the menu and the duel
    std::string screen;         // the class of a screen to open in the menu, and what it shows
    std::string language;
    std::filesystem::path data;
    std::filesystem::path picture;
    std::filesystem::path fingers;

    bool HasScript() const { return !fingers.empty() || !screen.empty() || !language.empty(); }

    // Throws an error whose text is one line that says what is wrong.
    static Options Read(int count, char** arguments);
    static std::string GetHelp();
};
