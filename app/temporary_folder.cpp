/*
 * Makes a new folder in the system's temporary directory and removes it with all its contents at
 * the end.
 */
#include "app/temporary_folder.h"

#include <cstdlib>
#include <stdexcept>
#include <string>

namespace fs = std::filesystem;

TemporaryFolder::TemporaryFolder() {
    std::string path = fs::temp_directory_path() / "parapet-XXXXXX";
    // mkdtemp replaces the X's in place, so path then holds the real name.
    if (!mkdtemp(path.data())) throw std::runtime_error("no folder can be made at " + path);
    _path = path;
}

TemporaryFolder::~TemporaryFolder() {
    std::error_code ignored;
    fs::remove_all(_path, ignored);
}
