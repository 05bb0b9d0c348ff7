#pragma once
// Keeps the cells of a shape in its save file, which another thread writes. Shapes with the same mask share one file.
#include <filesystem>
#include <future>
#include <vector>

#include "engine/space/color.h"
#include "game/names.h"

namespace game {

class ShapeFile {
public:
    explicit ShapeFile(std::vector<Color>& cells) : _cells(cells) {}

    // From now on the cells are saved in this file. Returns whether it was there and has filled them.
    bool Open(std::filesystem::path path);

    // Begins to write the cells as they are now, and returns true. During another write it returns false, and EndWrite
    // begins this one.
    bool BeginWrite();
    bool IsWritten() const;
    bool EndWrite();  // Returns whether the next write has begun.

    // Writes at once what isn't in the file yet, because the player leaves the game.
    void Flush(bool hasChanged);
    // The same when the shape ends.
    void Close();

private:
    void WriteNow() const;
    void LogFailure();

    std::vector<Color>& _cells;
    std::filesystem::path _path;
    std::future<void> _write;  // It is valid from BeginWrite to EndWrite.
    bool _isDue = false;       // One more write must follow.
};

}  // namespace game
