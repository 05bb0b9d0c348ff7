#pragma once
// What the command line asks for.
#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>

#include "engine/base/date_time.h"

struct Options {
    bool help = false;
    bool headless = false;
    std::optional<double> seconds;  // of game time
    std::optional<engine::DateTime> date;
    std::optional<uint64_t> seed;
    std::filesystem::path data;
    std::filesystem::path picture;
    std::filesystem::path fingers;

    // Fails with one line that says what is wrong.
    static Options Read(int count, char** arguments);
    static std::string GetHelp();
};
