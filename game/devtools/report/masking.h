#pragma once
// The run log leaves the device, so secrets and what tells who the player is are taken out of the texts that it quotes.
#include <string>
#include <string_view>
#include <vector>

namespace game {

// Puts "***" in the place of each secret, whether the text has it plainly or escaped inside JSON.
std::string Masked(std::string text, const std::vector<std::string>& secrets);

// Writes "~" for the user's home folder, which is usually named after him.
std::string WithoutHomeFolder(std::string_view text);

}  // namespace game
