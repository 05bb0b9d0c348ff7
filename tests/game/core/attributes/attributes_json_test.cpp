/*
 * Checks how attributes and their stores pass between JSON and memory. Authored content names tags
 * and attributes as plain keys, while saved data lists key and value pairs whose classes are given
 * by "$type". The fixture keeps an Application alive and offers one store, which the save test
 * fills and the error test reads into. Other tests build their own store from authored text or
 * read into a single attribute.
 */
#include "game/core/attributes/attributes_json.h"

#include <gtest/gtest.h>

#include "engine/application.h"
#include "engine/base/register.h"
#include "engine/base/serializer.h"
#include "game/core/attributes/attributable.h"
#include "game/core/attributes/attributes_set.h"
#include "game/core/attributes/common_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/core/ids/uid_attribute.h"
#include "game/services/assets/contract_attributes.h"
#include "tests/game/authored.h"

namespace game {

struct AttributesJson : testing::Test {
    Application application{{}};
    AttributableContainer store;

    // Gives the message of the FormatError, or an empty string when the read succeeds, so
    // comparing with "" asserts success. The text is read into the fixture's store, which is
    // shared by all calls within one test.
    std::string Complaint(std::string_view text, JsonSource source) {
        try {
            ObjectReader(text, source).ReadInto(store);
            return "";
        } catch (const FormatError& error) {
            return error.what();
        }
    }
};

TEST_F(AttributesJson, ContentNamesTagsAndAttributes) {
    // A tag takes one object of attributes or a list of such objects. An attribute takes a bare
    // value, such as 3 for LevelAttribute, or an object that names its fields; {} is enough for
    // SelectedStatusAttribute, which has no value here.
    const auto store = Authored<AttributableContainer>(R"({
        "StaticsTag": [ { "UIDAttribute": "Oak", "SelectedStatusAttribute": {} },
                        { "NameAttribute": { "_value": "Oak crate", "_translationKey": "Item.Oak" } } ],
        "CharacteristicsTag": { "LevelAttribute": 3, "MaxLevelAttribute": { "_valueFormula": 7, "_useMinMax": true } },
        "DynamicsTag": { "AttributesSetAttribute": { "_sets": [ { "Attributes": { "LevelAttribute": 1 } } ] } } })");
    EXPECT_EQ((store->GetAttribute<StaticsTag, UIDAttribute>()->Value().ToText()), UID::FromString("Oak").ToText());
    EXPECT_TRUE((store->ContainAttribute<StaticsTag, SelectedStatusAttribute>()));
    EXPECT_EQ((store->GetAttribute<StaticsTag, NameAttribute>()->GetRawValue()), "Oak crate");
    EXPECT_EQ((store->GetAttribute<CharacteristicsTag, LevelAttribute>()->Value()), 3);
    // The text switches the limits on but gives neither of them, so both are 0 and the 9 set below
    // is cut to 0.
    auto* limited = store->GetAttribute<CharacteristicsTag, MaxLevelAttribute>();
    limited->SetValue(9);
    EXPECT_EQ(limited->Value(), 0);  // between 0 and 0
    const auto* sets = store->GetAttribute<DynamicsTag, AttributesSetAttribute>();
    EXPECT_EQ(sets->GetLastValue<LevelAttribute>()->Value(), 1);
}

TEST_F(AttributesJson, SavesComeBackEqual) {
    store.AddAttribute<StaticsTag, UIDAttribute>(UID::FromId(7, "Oak"));
    store.AddAttribute<DynamicsTag, LevelAttribute>(3, 0, 9);
    store.AddAttribute<DynamicsTag, NameAttribute>("Crate");
    // Adding and removing the one attribute leaves EffectsTag in the store with nothing under it.
    // The copy must still have the tag, so a save may not skip empty tags.
    store.AddAttribute<EffectsTag, SelectedStatusAttribute>();
    store.RemoveAttribute<EffectsTag, SelectedStatusAttribute>();
    // Comparing the text of the copy with the first text covers the whole store at once; the
    // checks after it name single parts so that a failure is easier to place.
    const std::string text = ToJson(store);
    const auto copy = FromJson<std::shared_ptr<Attributable>>(text);
    EXPECT_EQ(ToJson(*copy), text);
    EXPECT_NE(text.find(R"({"Key":{"$type":"StaticsTag"},"Value":)"), text.npos) << text;
    EXPECT_TRUE(copy->ContainTag(EffectsTag::type));
    EXPECT_EQ((copy->GetAttribute<DynamicsTag, LevelAttribute>()->MaxValue()), 9);
    EXPECT_EQ((copy->GetAttribute<StaticsTag, UIDAttribute>()->Value().Name()), "Oak");

    // The whole text is compared, so the order of the members, the form 2.0 for a whole number and
    // the second writing of the value under ValueFormula all belong to the format. With
    // TypeTags::None the text has no "$type".
    EXPECT_EQ(
        ToJson(LevelAttribute(2), {TypeTags::None}),
        R"({"_valueFormula":{"_value":2.0,"_attributableReference":null,"_formulaReference":null,"_parameters":{}},)"
        R"("_minValueFormula":{"_value":0.0,"_attributableReference":null,"_formulaReference":null,"_parameters":{}},)"
        R"("_maxValueFormula":{"_value":0.0,"_attributableReference":null,"_formulaReference":null,"_parameters":{}},)"
        R"("IsOverridable":true,)"
        R"("ValueFormula":{"_value":2.0,"_attributableReference":null,"_formulaReference":null,"_parameters":{}}})");
}

TEST_F(AttributesJson, OlderSavesHoldPlainNumbers) {
    LevelAttribute level(1, 0, 5);
    // Here the value and the maximum are plain numbers under "_value" and "_maxValue", not objects
    // under "_valueFormula" and "_maxValueFormula".
    ReadJson(R"({"_value": 4, "_maxValue": 8})", level);
    EXPECT_EQ(level.Value(), 4);
    EXPECT_EQ(level.MaxValue(), 8);

    ReadJson(R"({"_value": 5, "_valueFormula": {"_value": 7}})", level);
    EXPECT_EQ(level.Value(), 5);  // the older number counts wherever it stands
    // The same object is read again. If the 5 of the read before were remembered as an older
    // number, it would win over the 7 here too.
    ReadJson(R"({"_valueFormula": {"_value": 7}})", level);
    EXPECT_EQ(level.Value(), 7);  // and only for the text that has it
}

TEST_F(AttributesJson, AListAuthorsSeveralAttributesOfOneClass) {
    // The list lets the same attribute name appear twice under one tag without repeating a key in
    // one JSON object. Both attributes are kept, in the order written.
    const auto store =
        Authored<AttributableContainer>(R"({ "StaticsTag": [ { "LevelAttribute": 1 }, { "LevelAttribute": 2 } ] })");
    const auto levels = store->GetAttributes<StaticsTag, LevelAttribute>();
    ASSERT_EQ(levels.size(), 2u);
    EXPECT_EQ(levels[1]->Value(), 2);
}

// A plain int attribute without formulas or limits, so its JSON shows what AbstractValueAttribute
// itself reads and writes.
class RankAttribute : public AbstractValueAttribute<RankAttribute, int> {
    REFLECTED(RankAttribute, Attribute)
};
REGISTER(RankAttribute)

TEST_F(AttributesJson, AValueIsWrittenTwiceAndReadOnce) {
    RankAttribute rank;
    // The two names disagree on purpose: "_value" decides with 3 and the 4 under "Value" is passed
    // over. Writing then gives 3 under both names.
    ReadJson(R"({"_value": 3, "Value": 4})", rank);
    EXPECT_EQ(ToJson(rank, {TypeTags::None}), R"({"_value":3,"Value":3})");
    // BoolAttribute differs from the class above: its value is written once, under "_value".
    EXPECT_EQ(ToJson(BoolAttribute(), {TypeTags::None}), R"({"_value":false})");
}

TEST_F(AttributesJson, OnlyContentNamesWhatToSpawn) {
    const auto contract =
        Authored<SceneObjectContractAttribute>(R"({ "_value": { "_assetReference": "hats/crown" } })");
    // The authored reference travels with a copy made in memory but not with JSON, which comes out
    // as {}. Saved text alone therefore cannot bring the contract back.
    const std::shared_ptr<Attribute> copy = contract->CopyInstance();
    EXPECT_EQ(Cast<SceneObjectContractAttribute>(copy.get())->Value(), contract->Value());
    EXPECT_TRUE(contract->Value());
    EXPECT_EQ(ToJson(*contract, {TypeTags::None}), "{}");
}

TEST_F(AttributesJson, SayWhatIsWrong) {
    // Each row gives a text, the form it is read as and a part of the expected message. A part is
    // enough because some messages go on, for instance with the names of further members.
    const std::tuple<const char*, JsonSource, const char*> cases[] = {
        {R"({"StatixTag": {}})", JsonSource::Authored, "there is no such member; there are: CharacteristicsTag"},
        {R"({"StaticsTag": {"StaticsTag": {}}})", JsonSource::Authored, "there is no attribute of this name"},
        {R"({"StaticsTag": {"LevelAttribute": {"_vlaue": 3}}})", JsonSource::Authored,
         "there is no such member; there are: _valueFormula, _minValueFormula, _maxValueFormula, _useMinMax"},
        {R"({"StaticsTag": {"LevelAttribute": "three"}})", JsonSource::Authored, "expected a number, not \"three\""},
        {R"({"StaticsTag": {"SelectedStatusAttribute": 1}})", JsonSource::Authored, "write {}"},
        {R"({"_attributes": [{"Key": {"$type": "UIDAttribute"}, "Value": []}]})", JsonSource::Data,
         "attributes stand under a tag"},
        {R"({"_attributes": [{"Key": {"$type": "StaticsTag"}, "Value": [{"$type": "AttributesSet"}]}]})",
         JsonSource::Data, "expected one of the classes"},
    };
    // The streamed call runs only when the check fails, and reads the text again to print the full
    // complaint.
    for (const auto& [text, source, complaint] : cases)
        EXPECT_NE(Complaint(text, source).find(complaint), std::string::npos) << Complaint(text, source);
    // A null in the list is passed over without a complaint and leaves no attribute under
    // StaticsTag.
    EXPECT_EQ(Complaint(R"({"_attributes": [{"Key": {"$type": "StaticsTag"}, "Value": [null]}]})", JsonSource::Data),
              "");
    EXPECT_TRUE(store.GetAttributes<StaticsTag>().empty());
}

}  // namespace game
