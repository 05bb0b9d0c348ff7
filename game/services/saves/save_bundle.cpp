#include "game/services/saves/save_bundle.h"

#include "engine/base/base64.h"
#include "engine/base/log.h"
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

constexpr std::string_view EndOfName = "||", EndOfEntry = "**";

}  // namespace

std::string ToBundle(const PackedFiles& files) {
    std::string bundle;
    for (const auto& [name, content] : files)
        bundle.append(name).append(EndOfName).append(ToBase64(content)).append(EndOfEntry);
    return bundle;
}

PackedFiles FromBundle(std::string_view bundle) {
    PackedFiles files;
    while (!bundle.empty()) {
        const std::string_view entry = bundle.substr(0, bundle.find(EndOfEntry));
        bundle.remove_prefix(std::min(entry.size() + EndOfEntry.size(), bundle.size()));
        if (entry.empty()) continue;
        const size_t end = std::min(entry.find(EndOfName), entry.size());
        const std::string name = std::filesystem::path(entry.substr(0, end)).filename();
        const auto content = end < entry.size() ? FromBase64(entry.substr(end + EndOfName.size())) : std::nullopt;
        if (content && SaveFiles::IsKey(name))
            files[name] = *content;
        else
            Log::Error("Failed to write file " + name + ": the bundle is damaged there");
    }
    return files;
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
        if (!content || !SaveFiles::IsKey(name)) throw FormatError("\"" + name + "\" is no file in merged saves");
        files[name] = *content;
    }
    return files;
}

}  // namespace game
