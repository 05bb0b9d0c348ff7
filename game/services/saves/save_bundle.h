#pragma once
// Many small files in one text, to carry all saves from one phone to another.
#include <string>
#include <string_view>

#include "engine/base/map.h"
#include "game/names.h"

namespace game {

using PackedFiles = Map<std::string, std::string>;  // by file name, without any folder

// "<name>||<content in Base64>**" for each file, with nothing between them.
std::string ToBundle(const PackedFiles& files);
// What is no such entry is left out and logged.
PackedFiles FromBundle(std::string_view bundle);

// An older form: [{"Filename": ..., "Content": <Base64>}, ...].
std::string ToMergedFiles(const PackedFiles& files);
PackedFiles FromMergedFiles(std::string_view text);  // fails when anything in it is wrong

}  // namespace game
