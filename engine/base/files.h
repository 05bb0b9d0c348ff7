#pragma once
// Reads and writes whole files. A failure throws an exception that names the file. For all else use std::filesystem.
#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

std::string ReadFile(const std::filesystem::path& path);

// Writes to the path + ".tmp" first, so that a failure or a power cut leaves the old content. When it returns, the new
// content is on the device. Missing folders are created.
void ReplaceFile(const std::filesystem::path& path, std::string_view content);

// The same without a wait for the device. The new content outlives a crash of the program, but perhaps no power cut.
void ReplaceFileQuickly(const std::filesystem::path& path, std::string_view content);

struct FileContent {
    std::filesystem::path path;
    std::string_view content;
};
// Replaces several files, faster than one by one. After a failure some of them may be new and others old.
void ReplaceFiles(const std::vector<FileContent>& files);

// Renames an unreadable file or folder, so that the next one of its name doesn't overwrite it, and logs the reason.
// "a.json" becomes "a.json.unreadable", "a.json.unreadable2" and so on. It never throws.
void SetAside(const std::filesystem::path& path, std::string_view reason);

// Returns the files at any depth below a folder, relative to it and in alphabetical order. A missing folder has none.
std::vector<std::filesystem::path> ListFiles(const std::filesystem::path& folder);

}  // namespace engine
