#pragma once
// For tests that check names which code and content write as plain texts, such as those of sounds.
#include <regex>
#include <set>
#include <sstream>
#include <string>
#include <vector>

#include "engine/base/files.h"
#include "engine/content/content_folder.h"
#include "game/names.h"

namespace game {

struct Mention {
    std::string file;
    std::string text;  // what the first group of the pattern matched
};

// Searches the code or the JSON below a folder of the project. Lines of comments don't count.
inline std::vector<Mention> FindMentions(const std::filesystem::path& folder, const std::string& pattern) {
    const std::regex expression(pattern);
    const std::filesystem::path root = GetContentFolder().parent_path() / folder;
    std::vector<Mention> mentions;
    for (const std::filesystem::path& file : ListFiles(root)) {
        if (!std::set<std::string>{".json", ".cpp", ".h"}.contains(file.extension())) continue;
        std::string text;
        std::istringstream lines(ReadFile(root / file));
        for (std::string line; std::getline(lines >> std::ws, line);)
            if (!line.starts_with("//")) text += line + ' ';
        for (std::sregex_iterator found(text.begin(), text.end(), expression), end; found != end; ++found)
            mentions.push_back({folder / file, found->str(1)});
    }
    return mentions;
}

}  // namespace game
