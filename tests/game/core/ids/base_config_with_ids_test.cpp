/*
 * Reads configs whose entries are keyed by name and checks the ids, templates and messages that
 * come out. An entry's name becomes its id, a template is copied before the entry's own members
 * are applied, and mistakes are collected while reading goes on. ConfigWithIds reads one text
 * straight into a config, while GatheredEntries spreads entries over several files that a config
 * collects by a pattern. The last test looks up references between configs.
 */
#include "game/core/ids/base_config_with_ids.h"

#include <gmock/gmock.h>

#include "engine/application.h"
#include "engine/base/files.h"
#include "engine/base/register.h"
#include "engine/content/content.h"
#include "game/core/attributes/common_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/core/ids/constants.h"
#include "tests/game/authored.h"
#include "tests/temporary_folder.h"

namespace game {

using testing::ElementsAre;
using testing::HasSubstr;

// Needed because the two classes refer to each other: FruitData holds a reference into
// FruitsConfig, which is itself built on FruitData.
class FruitsConfig;

class FruitData : public AttributableScriptableData {
    REFLECTED(FruitData, AttributableScriptableData)
    static void Describe(Fields<FruitData>& fields) { fields("_seeds", &FruitData::seeds)("_next", &FruitData::next); }

public:
    int seeds = 0;
    // Written in JSON as the name of an entry, or null for none. A name that no FruitsConfig has
    // is reported by the content check.
    UIDRef<FruitsConfig> next;
};
REGISTER(FruitData)

class FruitsConfig : public BaseConfigWithIds<FruitData> {
    REFLECTED(FruitsConfig, BaseConfigWithIds<FruitData>)
};
REGISTER(FruitsConfig)

struct ConfigWithIds : testing::Test {
    Application application{{}};
    FruitsConfig config;
};

TEST_F(ConfigWithIds, FindsItsEntriesByTheIdOfTheirName) {
    // ReadAuthored returns the mistakes it found, so ElementsAre() without arguments means a clean
    // read.
    EXPECT_THAT(ReadAuthored(R"({ "type": "FruitsConfig", "entries": {
        "GoldKey": { "StaticsTag": { "NameAttribute": "A golden apple" }, "_seeds": 5 },
        "Pear": {} } })",
                             config),
                ElementsAre());
    EXPECT_EQ(config.Datas().size(), 2u);
    // The constant and the entry's name must lead to the same id, or this lookup gives null.
    const FruitData& apple = *config.GetData(Constants::GoldKey);
    EXPECT_EQ(apple.seeds, 5);
    EXPECT_EQ((apple.GetAttribute<StaticsTag, NameAttribute>()->Value()), "A golden apple");
    EXPECT_EQ(config.GetData(UID::Hash("Pear"))->Id().ToText(), UID::FromString("Pear").ToText());
    // An id without an entry gives null and not an error.
    EXPECT_EQ(config.GetData(0), nullptr);
    const std::vector<UIDInfo> ids = config.GetIds();
    // The ids come in the order in which the entries are written.
    EXPECT_THAT(ids, ElementsAre(testing::Field(&UIDInfo::Id, apple.Id()),
                                 testing::Field(&UIDInfo::Id, UID::FromString("Pear"))));
    // The info points to the entry that the config holds, not to a copy.
    EXPECT_EQ(ids[0].Data.Get(), &apple);
}

TEST_F(ConfigWithIds, AnEntryMayBeginAsACopyOfAnother) {
    // "templates" is a reserved section and not an entry. A template may also be an ordinary
    // entry, as Apple is for Pear. The mistake in Fruit is reported once although two entries
    // build on it.
    EXPECT_THAT(ReadAuthored(R"({ "entries": {
        "templates": { "Fruit": { "StaticsTag": { "LevelAttribute": 2 }, "_seeds": 5, "_stone": 1 } },
        "Apple": { "template": "Fruit", "StaticsTag": { "NameAttribute": "Apple" } },
        "Pear": { "template": "Apple", "StaticsTag": { "NameAttribute": "Pear" }, "_seeds": 7 },
        "Plum": { "template": "Cherry" } } })",
                             config),
                ElementsAre(HasSubstr("entries.templates.Fruit._stone of FruitData: there is no such member"),
                            HasSubstr("entries.Plum.template of FruitsConfig: there is no template")));
    // Fruit is not counted, and Plum is dropped because its template does not exist.
    EXPECT_EQ(config.Datas().size(), 2u);
    const FruitData& apple = *config.GetData(UID::Hash("Apple"));
    const FruitData& pear = *config.GetData(UID::Hash("Pear"));
    // The 2 comes down from Fruit through Apple to Pear.
    EXPECT_EQ((pear.GetAttribute<StaticsTag, LevelAttribute>()->Value()), 2);
    EXPECT_EQ((pear.GetAttribute<StaticsTag, NameAttribute>()->Value()), "Pear");
    // Pear replaced the name and the seeds in its own copy, so Apple still has "Apple" and 5.
    EXPECT_EQ((apple.GetAttribute<StaticsTag, NameAttribute>()->Value()), "Apple");
    EXPECT_EQ(apple.seeds, 5);
    EXPECT_EQ(pear.seeds, 7);
}

TEST_F(ConfigWithIds, NamesTheMistakesOfEachEntry) {
    // The three entries have four mistakes, and reading goes on after each. A message gives the
    // line, the column and the path of names down to the mistake.
    EXPECT_THAT(ReadAuthored(R"({ "type": "FruitsConfig", "entries": {
        "Apple": { "StatixTag": {}, "_seeds": 5 },
        "Plum": 7,
        "Pear": { "StaticsTag": { "NaemAttribute": "Pear", "LevelAttribute": "three" } } } })",
                             config),
                ElementsAre(HasSubstr("line 2, column 32, at entries.Apple.StatixTag of FruitData: there is no such "
                                      "member; there are: CharacteristicsTag"),
                            HasSubstr("line 3, column 17, at entries.Plum"),
                            HasSubstr("entries.Pear.StaticsTag.NaemAttribute of FruitData: there is no attribute"),
                            HasSubstr("LevelAttribute of FruitData: expected a number, not \"three\"")));
    // Apple and Pear stay in spite of their mistakes; Plum is a number instead of an object and
    // gives no entry.
    EXPECT_EQ(config.Datas().size(), 2u);
}

struct GatheredEntries : testing::Test {
    // The part before # is a pattern for files and the part after it names the section to take
    // from each. The files are written after the Application is built, so they must be found at
    // loading.
    GatheredEntries() { Write("fruits", R"({ "type": "FruitsConfig", "entries": "fruits/*#fruits" })"); }
    void Write(const std::string& name, std::string_view text) { ReplaceFile(folder.path / (name + ".json"), text); }
    // sections is a piece of JSON without outer braces, so one file can carry several sections
    // joined by commas.
    void WriteEntries(const std::string& name, const std::string& sections) {
        Write("fruits/" + name, R"({ "type": "Entries", )" + sections + " }");
    }

    TemporaryFolder folder;
    Application application{{.data = {}, .content = folder.path}};
};

TEST_F(GatheredEntries, ComeInTheOrderOfTheirFilesAndShareTemplates) {
    // The files are written in the reverse of the expected order, so the result cannot come from
    // the order of writing. The pattern also reaches the subfolder stone.
    WriteEntries("stone/plum", R"("fruits": { "Plum": { "template": "Apple", "_seeds": 1 } })");
    WriteEntries("pome", R"("fruits": { "Pear": { "template": "Fruit" }, "Apple": { "template": "Pear" } })");
    WriteEntries("_templates", R"("fruits": { "templates": { "Fruit": { "_seeds": 5 } } })");
    std::string all;
    // The 5 passes from Fruit to Pear and on to Apple; Plum starts from Apple in another file and
    // sets its own 1.
    for (const auto& fruit : Content::Load<FruitsConfig>("fruits").Datas())
        all += fruit->GetReference() + "=" + std::to_string(fruit->seeds) + " ";
    EXPECT_EQ(all, "fruits#Pear=5 fruits#Apple=5 fruits#Plum=1 ");
}

TEST_F(GatheredEntries, MistakesNameTheFileThatHasThem) {
    // A second config takes its own section from the same files, so one file can have mistakes
    // that belong to different configs.
    Write("effects", R"({ "type": "VFXFactory", "_vfxContracts": "fruits/*#effects" })");
    Write("nuts", R"({ "type": "FruitsConfig", "entries": "nuts/*#nuts" })");
    WriteEntries("a", R"("fruits": { "Apple": { "_sedes": 1 } }, "effects": { "Juice": {} })");
    // Apple and Juice already stand in a.json, and the repeat is reported for this file, not the
    // first. Fig names itself, which does not count as a template.
    WriteEntries("b", R"("fruits": { "Apple": {}, "Fig": { "template": "Fig" } }, "effects": { "Juice": {} })");
    WriteEntries("c", R"("friuts": {})");
    // Both parts must occur in one message, so a mistake reported for the wrong file does not
    // match.
    const auto says = [](const char* file, const char* what) { return AllOf(HasSubstr(file), HasSubstr(what)); };
    // The order of the mistakes is left open here; their number is not, so an extra one fails the
    // test.
    EXPECT_THAT(application.content->Check(),
                testing::UnorderedElementsAre(says("fruits/a.json: line 1", "fruits.Apple._sedes"),
                                              says("fruits/b.json", "\"Apple\" has the same id"),
                                              says("fruits/b.json", "there is no template"),
                                              says("fruits/b.json", "effects.Juice: another file has"),
                                              says("fruits/c.json", "no config gathers the section \"friuts\""),
                                              says("nuts.json", "there is no file of entries below nuts")));
}

TEST(ContentCheck, FindsReferencesToEntriesThatAreNotThere) {
    const TemporaryFolder folder;
    const auto write = [&](const char* name, std::string_view text) { ReplaceFile(folder.path / name, text); };
    write("configs/fruits.json", R"({ "type": "FruitsConfig", "entries": { "Apple": {}, "Pear": {} } })");
    // A reference is looked up in all configs of its class, so Apple is found in the other file.
    // The null in Empty is no mistake, which leaves Paer as the one to report.
    write("configs/baskets.json", R"({ "type": "FruitsConfig", "entries": {
        "Basket": { "_next": "Apple" },
        "Bowl": { "_next": "Paer" }, "Empty": { "_next": null } } })");
    Application application{{.data = {}, .content = folder.path}};
    EXPECT_THAT(application.content->Check(),
                ElementsAre(HasSubstr("configs/baskets.json: line 3, column 27, at entries.Bowl._next of FruitData: "
                                      "FruitsConfig has no \"Paer\" in configs/baskets.json or configs/fruits.json; "
                                      "did you mean Pear?")));
}

}  // namespace game
