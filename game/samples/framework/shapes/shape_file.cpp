/*
 * Converts cells to bytes and back, and writes them on another thread with at most one write per
 * shape under way. BeginWrite starts a write, the owner polls IsWritten, and EndWrite must follow
 * before another can start. A request made in between only sets a flag, which EndWrite, Flush or
 * Close turns into one more write.
 */
#include "game/samples/framework/shapes/shape_file.h"

#include <mutex>

#include "engine/base/files.h"
#include "engine/base/log.h"
#include "game/services/saves/database_manager.h"

namespace game {

constexpr size_t BytesPerCell = 4;  // alpha, red, green and blue, in this order

static std::string ToBytes(const std::vector<Color>& cells) {
    std::string bytes;
    bytes.reserve(cells.size() * BytesPerCell);
    for (const ColorBytes cell : cells)
        for (const uint8_t channel : {cell.a, cell.r, cell.g, cell.b}) bytes += static_cast<char>(channel);
    return bytes;
}

// Shapes may share a file, so only one of them writes at a time.
static void WriteShapeFile(const std::filesystem::path& path, const std::string& bytes) {
    static std::mutex writing;
    const std::scoped_lock lock(writing);
    ReplaceFile(path, bytes);
}

bool ShapeFile::Open(std::filesystem::path path) {
    _path = std::move(path);
    if (!std::filesystem::exists(_path)) return false;
    const std::string bytes = ReadFile(_path);
    // A grid of 10 by 20 cells needs exactly 800 bytes. The test comes before any cell is changed,
    // so a file of another size leaves them all untouched.
    if (bytes.size() != _cells.size() * BytesPerCell) {
        Log::Warning(_path.string() + " doesn't fit its shape, which begins afresh");
        return false;
    }
    for (size_t cell = 0; cell < _cells.size(); ++cell) {
        const auto channel = [&](size_t place) { return static_cast<uint8_t>(bytes[cell * BytesPerCell + place]); };
        _cells[cell] = ColorBytes(channel(1), channel(2), channel(3), channel(0));
    }
    return true;
}

void ShapeFile::WriteNow() const { WriteShapeFile(_path, ToBytes(_cells)); }

bool ShapeFile::BeginWrite() {
    if (DatabaseManager::IsClosed()) return false;
    _isDue = _write.valid();
    if (_isDue) return false;
    // The bytes are copied out before the thread starts, so the cells may change while it writes.
    _write = std::async(std::launch::async, WriteShapeFile, _path, ToBytes(_cells));
    return true;
}

// Call this only between BeginWrite and EndWrite, because the future must be valid.
bool ShapeFile::IsWritten() const { return _write.wait_for(std::chrono::seconds(0)) == std::future_status::ready; }

bool ShapeFile::EndWrite() {
    LogFailure();
    return std::exchange(_isDue, false) && BeginWrite();
}

void ShapeFile::LogFailure() {
    try {
        // Taking the result waits for the thread, passes on its exception and makes the future
        // invalid, which lets BeginWrite start again.
        if (_write.valid()) _write.get();
    } catch (const std::exception&) {
        Log::Exception();
    }
}

void ShapeFile::Flush(bool hasChanged) {
    if (DatabaseManager::IsClosed()) return;
    // The older write has to finish first, or it could replace the newer cells. The future stays
    // valid, so EndWrite still works afterwards.
    if (_write.valid()) _write.wait();
    if (hasChanged || _isDue) WriteNow();
}

void ShapeFile::Close() {
    LogFailure();
    if (_isDue && !DatabaseManager::IsClosed()) WriteNow();
}

}  // namespace game
