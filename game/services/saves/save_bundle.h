#pragma once
// Many small files in one text, to carry all saves from one phone to another.
#include <filesystem>
#include <string>
#include <string_view>

#include "engine/base/map.h"
#include "game/names.h"

namespace game {

using PackedFiles = Map<std::string, std::string>;  // by file name, without any folder

// "<name>||<content in Base64>**" for each file, with nothing between them.
std::string ToBundle(const PackedFiles& files);
// These throw a FormatError unless the text is one whole bundle: it isn't empty, cut off or larger than 64 MB, and each
// entry has the plain name of a save file.
PackedFiles FromBundle(std::string_view bundle);
PackedFiles ReadBundle(const std::filesystem::path& file);

// An older form: [{"Filename": ..., "Content": <Base64>}, ...].
std::string ToMergedFiles(const PackedFiles& files);
PackedFiles FromMergedFiles(std::string_view text);  // throws when anything in it is wrong

}  // namespace game
