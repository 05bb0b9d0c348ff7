/*
 * Packs whole files into one text and unpacks them again, in two forms that both carry the content
 * as Base64. A single bad entry makes the readers throw, so a caller gets the full set or nothing.
 * They differ in the names they accept: FromBundle wants a valid key followed by the extension,
 * FromMergedFiles tests the whole name as a key.
 */
#include "game/services/saves/save_bundle.h"

#include "engine/base/base64.h"
#include "engine/base/files.h"
#include "engine/base/format.h"
#include "engine/base/serializer.h"
#include "game/services/saves/save_files.h"

namespace game {

namespace {

struct PackedData {
    std::string Filename;
    std::string Content;
    static void Describe(Fields<PackedData>& fields) {
        fields("Filename", &PackedData::Filename)("Content", &PackedData::Content);
    }
};

// Base64 uses neither '|' nor '*', so the content can't end an entry early.
constexpr std::string_view EndOfName = "||", EndOfEntry = "**";

void CheckSize(uintmax_t bytes) {
    constexpr uintmax_t LargestBundle = 64 << 20;
    if (bytes > LargestBundle) throw FormatError("It is larger than 64 MB.");
}

bool IsSaveFileName(std::string_view name) {
    // The extension is tested first, because the subtraction would wrap around for a shorter name.
    // "A.database" is tested as the key "A".
    return name.ends_with(SaveFiles::Extension) &&
           SaveFiles::IsKey(name.substr(0, name.size() - SaveFiles::Extension.size()));
}

}  // namespace

std::string ToBundle(const PackedFiles& files) {
    std::string bundle;
    for (const auto& [name, content] : files)
        bundle.append(name).append(EndOfName).append(ToBase64(content)).append(EndOfEntry);
    return bundle;
}

PackedFiles FromBundle(std::string_view bundle) {
    CheckSize(bundle.size());
    if (!bundle.ends_with(EndOfEntry)) throw FormatError("It is empty or doesn't end like a bundle.");
    PackedFiles files;
    while (!bundle.empty()) {
        const std::string_view entry = bundle.substr(0, bundle.find(EndOfEntry));
        // The last piece may lack its end mark: "***" gives an empty entry and then "*", where 1 +
        // 2 would reach past the single character left.
        bundle.remove_prefix(std::min(entry.size() + EndOfEntry.size(), bundle.size()));
        if (entry.empty()) continue;
        // Without a separator the whole entry is the name, the content stays none and the entry is
        // refused below.
        const size_t end = std::min(entry.find(EndOfName), entry.size());
        const std::string_view name = entry.substr(0, end);
        const auto content = end < entry.size() ? FromBase64(entry.substr(end + EndOfName.size())) : std::nullopt;
        if (!content || !IsSaveFileName(name)) throw FormatError(Format("Its entry {0} is damaged.", files.size() + 1));
        files[name] = *content;
    }
    // A bundle of nothing but end marks, such as "**", gets this far.
    if (files.empty()) throw FormatError("It has no entry.");
    return files;
}

PackedFiles ReadBundle(const std::filesystem::path& file) {
    // The size is checked before reading, so that an oversized file isn't loaded into memory
    // first.
    CheckSize(std::filesystem::file_size(file));
    return FromBundle(ReadFile(file));
}

std::string ToMergedFiles(const PackedFiles& files) {
    std::vector<PackedData> packed;
    for (const auto& [name, content] : files) packed.push_back({name, ToBase64(content)});
    return ToJson(packed, {TypeTags::None});
}

PackedFiles FromMergedFiles(std::string_view text) {
    PackedFiles files;
    for (const auto& [name, encoded] : FromJson<std::vector<PackedData>>(text)) {
        const auto content = FromBase64(encoded);
        // IsKey lets "." and ".." through, but as whole file names they mean folders.
        if (!content || !SaveFiles::IsKey(name) || name == "." || name == "..")
            throw FormatError("\"" + name + "\" is no file in merged saves");
        files[name] = *content;
    }
    return files;
}

}  // namespace game
