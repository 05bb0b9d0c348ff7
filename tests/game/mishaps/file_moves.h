#pragma once
// Tells a test of each file that the game moves into place. This is how every save is written (engine/base/files.h), so
// a phone that dies between two moves leaves the first file new and the second one old. It also counts the waits for the
// device.
#include <filesystem>
#include <functional>

namespace game {

struct FileMoves {
    // These may be empty. They get the path that the file has after the move.
    static std::function<void(const std::filesystem::path& to)> before, after;
    static int flushes;
};

}  // namespace game
