/*
 * Tests JSON text that changes attributes of config entries after they were loaded. Each record
 * names an entry, a tag and an attribute, and the converter writes the value into the live
 * attribute if the entry has it and permits the change. Records that fit no entry or attribute are
 * passed over, but a mistake in the text throws a FormatError with its place and leaves the config
 * untouched. Serialize() gives text that Apply() can take back.
 */
#include "game/core/overrides.h"

#include <gmock/gmock.h>

#include "engine/application.h"
#include "game/core/attributes/common_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/core/ids/base_config_with_ids.h"
#include "tests/game/authored.h"

namespace game {

using testing::HasSubstr;

// Adds no members of its own, so all that the tests see comes from tags and attributes.
class ToolData : public AttributableScriptableData {
    REFLECTED(ToolData, AttributableScriptableData)
};
REGISTER(ToolData)

class ToolsConfig : public BaseConfigWithIds<ToolData> {
    REFLECTED(ToolsConfig, BaseConfigWithIds<ToolData>)
};
REGISTER(ToolsConfig)

struct Overrides : testing::Test {
    // Declared before the config, so it is created first and destroyed last.
    Application application{{}};
    // Hammer has a maximum that may not be overridden, and Saw has a level with a maximum value of
    // its own, so both limits can be watched.
    std::shared_ptr<ToolsConfig> config = Authored<ToolsConfig>(R"({ "entries": {
        "Hammer": { "StaticsTag": { "NameAttribute": "Hammer" },
                    "CharacteristicsTag": { "LevelAttribute": 3,
                                            "MaxLevelAttribute": { "_valueFormula": 9, "IsOverridable": false } } },
        "Saw": { "CharacteristicsTag": { "LevelAttribute": { "_valueFormula": 1, "_maxValueFormula": 5 } } } } })");

    void Apply(std::string_view text) { AttributableJSONOverridableConverter::Deserialize(*config, text); }
    // Gives the message of the FormatError, or "no error" when the text was accepted, so that a
    // missing complaint shows up as a plain mismatch. Other exceptions pass through.
    std::string Complaint(std::string_view text) {
        try {
            Apply(text);
        } catch (const FormatError& error) {
            return error.what();
        }
        return "no error";
    }
    // The entry and its attribute must exist, since both results are dereferenced without a check.
    // The reference leads into the config, so setters change it directly.
    template <class TAttr>
    TAttr& Get(std::string_view entry) {
        return *config->GetData(UID::Hash(entry))->template GetAttribute<CharacteristicsTag, TAttr>();
    }
};

TEST_F(Overrides, ChangeWhatEntriesHave) {
    // Taken before the overrides and read after them: the attribute has to be changed in place,
    // not replaced.
    const LevelAttribute& level = Get<LevelAttribute>("Hammer");
    // The records mix cases on purpose: members in different orders, attributes that Hammer lacks,
    // an entry "Axe" that does not exist, and Saw addressed by its id alone with a nested value.
    Apply(R"([
        { "DataId": "Hammer", "DataOverrides": [
            { "Value": 7, "AttributeType": "LevelAttribute", "TagType": "CharacteristicsTag" },
            { "TagType": "CharacteristicsTag", "AttributeType": "MaxLevelAttribute", "Value": 7 },
            { "TagType": "CharacteristicsTag", "AttributeType": "IntAttribute", "Value": 8 },
            { "TagType": "StaticsTag", "AttributeType": "LevelAttribute", "Value": 8 },
            { "TagType": "StaticsTag", "AttributeType": "NameAttribute", "Value": "Anvil" } ] },
        { "DataId": "Axe", "DataOverrides": [
            { "TagType": "CharacteristicsTag", "AttributeType": "LevelAttribute", "Value": 7 } ] },
        { "DataOverrides": [
            { "TagType": "CharacteristicsTag", "AttributeType": "LevelAttribute",
              "Value": { "_valueFormula": { "_value": 2 } } } ],
          "DataId": { "_id": 967257098, "_name": "" } } ])");
    EXPECT_EQ(level.Value(), 7);
    EXPECT_EQ(Get<MaxLevelAttribute>("Hammer").Value(), 9);  // may not be changed
    EXPECT_EQ((config->GetData(UID::Hash("Hammer"))->GetAttribute<StaticsTag, NameAttribute>()->Value()), "Hammer");
    EXPECT_EQ(Get<LevelAttribute>("Saw").Value(), 2);
    EXPECT_EQ(Get<LevelAttribute>("Saw").MaxValue(), 5);  // not named
    for (const std::string_view none : {"", "null", "[]"}) EXPECT_NO_THROW(Apply(none));
}

TEST_F(Overrides, AreWrittenForAllThatMayBeChanged) {
    const std::string text = AttributableJSONOverridableConverter::Serialize(*config);
    EXPECT_THAT(text, Not(HasSubstr("MaxLevelAttribute")));
    // Both values are spoiled after the text was written, so only applying it can bring back 3 and
    // 5.
    Get<LevelAttribute>("Hammer").SetValue(1);
    Get<LevelAttribute>("Saw").SetMaxValue(1);
    Apply(text);
    EXPECT_EQ(Get<LevelAttribute>("Hammer").Value(), 3);
    EXPECT_EQ(Get<LevelAttribute>("Saw").MaxValue(), 5);
    EXPECT_EQ(AttributableJSONOverridableConverter::Serialize(*config), text);
}

TEST_F(Overrides, WithAMistakeChangeNothing) {
    const std::string good = R"({ "TagType": "CharacteristicsTag", "AttributeType": "LevelAttribute", "Value": 7 })";
    const auto file = [&](const std::string& second) {
        return R"([ { "DataId": "Hammer", "DataOverrides": [ )" + good + ",\n" + second + " ] } ]";
    };
    // Hammer has no LevelAttribute under StaticsTag, and a correct record for it would be passed
    // over, yet its value is still checked and reported.
    const std::pair<std::string, std::string> cases[] = {
        {R"({ "TagType": "CharacteristicTag", "AttributeType": "LevelAttribute", "Value": 7 })",
         "line 2, column 13, at [0].DataOverrides[1].TagType: there is no Tag "
         "\"CharacteristicTag\""},
        {R"({ "TagType": "StaticsTag", "AttributeType": "LevleAttribute", "Value": 7 })",
         "there is no Attribute \"LevleAttribute\""},
        {R"({ "TagType": " ", "AttributeType": "LevelAttribute", "Value": 7 })", "Type name cannot be empty."},
        {R"({ "TagType": "StaticsTag", "AttributeType": "LevelAttribute", "Value": { "_vlaueFormula": 7 } })",
         "line 2, column 90, at [0].DataOverrides[1].Value._vlaueFormula of LevelAttribute: there is no such member; "
         "there are: _valueFormula"},
        {R"({ "TagType": "StaticsTag", "AttributeType": "LevelAttribute", "Value": "seven" })",
         "expected a number, not \"seven\""},
        {R"({ "TagType": "StaticsTag", "AttributeType": "LevelAttribute", "Value": { "formula": "no/such" } })",
         "no/such"},
        {R"({ "TagType": "StaticsTag", "AttributeType": "LevelAttribute", "Value": { "_valueFormula": { "x": 1 } } })",
         "a number has no \"x\""},
        {R"({ "AttributeType": "LevelAttribute", "Value": 7 })", "expected \"TagType\" and \"AttributeType\""},
    };
    for (const auto& [second, complaint] : cases) EXPECT_THAT(Complaint(file(second)), HasSubstr(complaint));
    const std::string whole = file(good);
    EXPECT_THAT(Complaint(whole.substr(0, whole.size() / 2)), HasSubstr("but the file ends here"));
    // One look at the end is enough, because nothing in between sets the level back from 7 to 3.
    EXPECT_EQ(Get<LevelAttribute>("Hammer").Value(), 3);

    // A stored override belongs to one attribute type and refuses to fill another.
    const OverrideAttributeValueInfo level(LevelAttribute(7), CharacteristicsTag::type);
    MaxLevelAttribute other;
    EXPECT_THROW(level.PopulateAttribute(other), FormatError);
}

}  // namespace game
