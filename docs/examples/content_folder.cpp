// The examples' tests use this file in place of engine/content/content_folder.cpp. They run on a temporary copy of the
// game's content, to which the examples are added just as the walkthrough tells a developer to add them.
#include "engine/content/content_folder.h"

#include <stdexcept>

#include "engine/base/files.h"
#include "tests/temporary_folder.h"

namespace engine {
namespace {

namespace fs = std::filesystem;

// An example adds this text to one of the game's own files, in front of the first occurrence of `before`. A file that
// knows the name already stays as it is: somebody has followed the walkthrough.
struct SharedLine {
    std::string file, name, before, text;
};

const SharedLine sharedLines[] = {
    {"game_scope.json", "GiftManager", R"({ "service": "LoadingManager")",
     R"({ "service": "GiftManager", "with": ["configs/gift"] },)"},
    {"texts/item.json", "Item.Sparrow", R"("Item.Style")",
     R"("Item.Sparrow": ["Sparrow", "Воробей"],
        "Item.Sparrow.Description": ["It chirps once, and nobody answers.", "Чирикнет раз, и никто не отвечает."],)"},
    {"configs/upgrades.json", "Sparrow", R"("Kestrel")", R"("Sparrow": { "template": "Common" },)"},
    {"configs/cases.json", "Sparrow", R"({ "_id": "Woodpecker" })", R"({ "_id": "Sparrow" },)"},
    {"configs/opponents.json", "Sparrow", R"("Woodpecker":)", R"("Sparrow": 20,)"},
    {"screens/cards/previews/weapons.json", "#Spawn Point/Sparrow", R"("Stovepipe": "#)",
     R"("Sparrow": "#Spawn Point/Sparrow",)"},
    {"screens/cards/previews/weapons.json", R"("name": "Sparrow")", R"({
                    "template": "screens/cards/previews/weapon", "name": "Stovepipe")",
     R"({
    "template": "screens/cards/previews/weapon", "name": "Sparrow",
    "set": { "Pose/Body:MeshRenderer": { "mesh": "weapons/meshes/rifle_common" } }
},)"},
};

struct ContentWithExamples : TemporaryFolder {
    ContentWithExamples() {
        fs::copy("content", path, fs::copy_options::recursive);
        fs::copy("docs/examples/content", path, fs::copy_options::recursive | fs::copy_options::skip_existing);
        for (const SharedLine& line : sharedLines) {
            std::string text = ReadFile(path / line.file);
            if (text.find(line.name) != text.npos) continue;
            const size_t place = text.find(line.before);
            if (place == text.npos) throw std::runtime_error("content/" + line.file + " no longer has " + line.before);
            ReplaceFile(path / line.file, text.insert(place, line.text));
        }
    }
};

}  // namespace

fs::path GetContentFolder() {
    static const ContentWithExamples content;
    return content.path;
}

}  // namespace engine
