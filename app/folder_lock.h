#pragma once
// Keeps a folder of saves for one program, for as long as the lock lives. The system drops it when the process ends,
// however that happens.
#include <filesystem>

class FolderLock {
public:
    // Makes the folder if there is none. Where the system can't lock, every program gets it.
    explicit FolderLock(const std::filesystem::path& folder);
    FolderLock(const FolderLock&) = delete;
    ~FolderLock();

    bool IsHeldByAnother() const { return _isHeldByAnother; }

private:
    int _file = -1;
    bool _isHeldByAnother = false;
};
