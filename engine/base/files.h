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

// All files below a folder, however deep, relative to it and in alphabetical order. None when there is no such folder.
std::vector<std::filesystem::path> ListFiles(const std::filesystem::path& folder);

}  // namespace engine
