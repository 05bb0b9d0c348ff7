#include "tests/game/mishaps/file_moves.h"

#include <dlfcn.h>

std::function<void(const std::filesystem::path&)> game::FileMoves::before, game::FileMoves::after;

int game::FileMoves::flushes = 0;

// These take the place of the C library's functions in this program and in the libraries that it uses.
extern "C" int rename(const char* from, const char* to) noexcept {
    static const auto move = reinterpret_cast<int (*)(const char*, const char*)>(dlsym(RTLD_NEXT, "rename"));
    if (game::FileMoves::before) game::FileMoves::before(to);
    const int result = move(from, to);
    if (result == 0 && game::FileMoves::after) game::FileMoves::after(to);
    return result;
}

extern "C" int fsync(int file) {
    static const auto flush = reinterpret_cast<int (*)(int)>(dlsym(RTLD_NEXT, "fsync"));
    ++game::FileMoves::flushes;
    return flush(file);
}
