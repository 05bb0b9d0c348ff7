#pragma once
#include <filesystem>
#include <functional>

namespace playtest {

// Ends a game as a phone does: the saves stay as they are now, whatever `endGame` still writes into their folder.
void EndWithoutSaving(const std::filesystem::path& saves, const std::function<void()>& endGame);

}  // namespace playtest
