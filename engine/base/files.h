#pragma once
// Whole files. Failures are exceptions that name the file. Whether one exists, and to delete one: std::filesystem.
#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

std::string ReadFile(const std::filesystem::path& path);

// Afterwards the file has the new content, on the device too; when anything fails or the power goes, it has the old
// one. Writes to the path + ".tmp" first. Creates missing folders.
void ReplaceFile(const std::filesystem::path& path, std::string_view content);

struct FileContent {
    std::filesystem::path path;
    std::string_view content;
};
// The same for several, faster than one by one. When it fails, some may have the old content and some the new.
void ReplaceFiles(const std::vector<FileContent>& files);

// For what can't be read, a file or a folder: renames it, so that the next one under its name doesn't overwrite it, and
// logs that with the reason. "a.json" becomes "a.json.unreadable", "a.json.unreadable2", ... Never fails.
void SetAside(const std::filesystem::path& path, std::string_view reason);

// All files below a folder, however deep, relative to it and in alphabetical order. None when there is no such folder.
std::vector<std::filesystem::path> ListFiles(const std::filesystem::path& folder);

}  // namespace engine
