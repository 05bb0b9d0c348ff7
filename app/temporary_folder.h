#pragma once
// Holds the saves of a run that keeps none.
#include <filesystem>

class TemporaryFolder {
public:
    TemporaryFolder();
    TemporaryFolder(const TemporaryFolder&) = delete;
    ~TemporaryFolder();

    const std::filesystem::path& GetPath() const { return _path; }

private:
    std::filesystem::path _path;
};
