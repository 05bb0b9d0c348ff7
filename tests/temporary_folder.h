#pragma once
// A folder for the files of one test.
#include <cstdlib>
#include <filesystem>
#include <string>

class TemporaryFolder {
public:
    static constexpr const char* InMemory = "/dev/shm";  // so that the disk doesn't count in a measurement

    explicit TemporaryFolder(const std::filesystem::path& parent = std::filesystem::temp_directory_path()) {
        std::string pattern = parent / "parapet_test.XXXXXX";
        if (!mkdtemp(pattern.data())) throw std::runtime_error("no folder can be made at " + pattern);
        path = pattern;
    }
    ~TemporaryFolder() {
        std::error_code ignored;
        std::filesystem::remove_all(path, ignored);
    }
    TemporaryFolder(const TemporaryFolder&) = delete;

    std::filesystem::path path;
};
