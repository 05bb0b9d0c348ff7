/*
 * Follows formulas from their text to a number: arithmetic, messages for bad text, values bound to
 * an owner and parameters, and the authored and saved forms. OwnLevel and PickByLevel are formula
 * nodes made for these tests; the first reads the owner from the scope, the second picks one of
 * its arguments. A FormulaValue joins a formula object with parameters and an owner, and also
 * holds a plain number for when there is no formula to use.
 */
#include <gmock/gmock.h>

#include "engine/application.h"
#include "engine/base/files.h"
#include "engine/base/register.h"
#include "engine/base/serializer.h"
#include "engine/content/content.h"
#include "game/core/attributes/numeric_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/core/formulas/formula_value.h"
#include "game/core/ids/base_config_with_ids.h"
#include "tests/temporary_folder.h"

namespace game {

using testing::ElementsAre;
using testing::HasSubstr;

// The level of the entry that the formula belongs to.
class OwnLevel : public FormulaNode {
    REFLECTED(OwnLevel, FormulaNode)
public:
    // Gives 0 without an owner. An owner must have an IntAttribute under StaticsTag, as the
    // pointer is used directly.
    float GetValue(const FormulaScope& scope, std::span<const float>) const override {
        return scope.owner ? scope.owner->GetAttribute<StaticsTag, IntAttribute>()->Value() : 0;
    }
};
REGISTER(OwnLevel)

class PickByLevel : public FormulaNode {
    REFLECTED(PickByLevel, FormulaNode)
public:
    // The first argument is an index from 0 into those after it, with its fraction cut off: for 1,
    // 10, 20, 30 it gives 20. The formula has to supply enough arguments, since the index is not
    // checked.
    float GetValue(const FormulaScope&, std::span<const float> arguments) const override {
        return arguments[1 + static_cast<size_t>(arguments[0])];
    }
};
REGISTER(PickByLevel)

float Evaluate(std::string_view text) {
    // Parameters are passed by position: a is 2 and b is 3 in the formulas below. The null is the
    // owner, so OwnLevel gives 0.
    const std::vector<float> parameters = {2, 3};
    return Formula(text).Evaluate({FormulaContext(), parameters, nullptr});
}

TEST(Formula, FollowsTheRulesOfArithmetic) {
    EXPECT_EQ(Evaluate("a + b * 4 - 1"), 13);
    EXPECT_EQ(Evaluate("(a + b) * 4 / -a"), -10);
    // Equal operators work from left to right: 2 - 3 - 2 is -3, while grouping from the right
    // would give 1.
    EXPECT_EQ(Evaluate("a - b - a"), -3);
    EXPECT_EQ(Evaluate(" 1.5e1*a "), 30);
    // OwnLevel + 1 is 1, which picks the second choice, a * 10.
    EXPECT_EQ(Evaluate("PickByLevel(OwnLevel + 1, 10, a * 10, 30)"), 20);
}

TEST(Formula, SaysWhatIsWrong) {
    // A message quotes the text from where reading stopped, then the whole formula; "" means the
    // end was reached. FloatAttribute is a class but not a formula node, so it gets the same
    // answer as a misspelled name.
    const std::pair<std::string, std::string> cases[] = {
        {"2 +", "expected a number, a parameter or a formula node at \"\" in \"2 +\""},
        {"(a", "expected ) at \"\" in \"(a\""},
        {"a b", "expected an operator at \"b\" in \"a b\""},
        {"2 * OwnLevle", "no such formula node at \"OwnLevle\" in \"2 * OwnLevle\""},
        {"FloatAttribute", "no such formula node at \"FloatAttribute\" in \"FloatAttribute\""}};
    for (const auto& [text, message] : cases) {
        try {
            Formula{text};
            // Reached only when the bad formula was accepted without an exception.
            ADD_FAILURE() << text;
        } catch (const FormatError& error) {
            EXPECT_EQ(error.what(), "formula: " + message);
        }
    }
    // This is valid arithmetic inside 40 pairs of brackets, so it is refused for its depth alone.
    std::string deep = "1";
    for (int i = 0; i < 40; ++i) deep = "1 + (" + deep + ")";
    EXPECT_THROW(Formula{deep}, FormatError);

    AttributeFormulaObject formula{Formula("base")};
    EXPECT_THROW(FormulaValue().SetFormula(formula, {{"bass", 1}}), FormatError);
}

TEST(FormulaValue, ReadsItsOwnerAndWhatTheContextGives) {
    const Application application{{}};
    AttributeFormulaObject formula{Formula("base + OwnLevel * 10")};
    // damage refers to item by address. Declared first, item is destroyed last.
    AttributableContainer item;
    item.AddAttribute<StaticsTag, IntAttribute>(3);
    FormulaValue damage;
    damage.SetFormula(formula, {{"base", 5}});
    damage.SetOwner(&item);

    EXPECT_EQ(damage.Value(), 35);
    // Set replaces what the node gives and Add is added to it: 5 + 1 * 10 is 15, and 5 + (3 + 1) *
    // 10 is 45. Of two Sets the later one counts.
    EXPECT_EQ(damage.GetValueWithContext(FormulaContext().Set<OwnLevel>(1)), 15);
    EXPECT_EQ(damage.GetValueWithContext(FormulaContext().Add<OwnLevel>(1)), 45);
    EXPECT_EQ(damage.GetValueWithContext(FormulaContext().Set<OwnLevel>(1).Set<OwnLevel>(2)), 25);
    EXPECT_EQ(damage.GetParameter("base"), 5);
    EXPECT_THROW(damage.GetParameter("bass"), std::out_of_range);
    // SetValue does not displace a formula, so the result stays 35. SetRawValue does, and the
    // value becomes 7.
    damage.SetValue(7);
    EXPECT_EQ(damage.Value(), 35);
    damage.SetRawValue(7);
    EXPECT_EQ(damage.Value(), 7);
}

class Blade : public AttributableScriptableData {
    REFLECTED(Blade, AttributableScriptableData)
};
REGISTER(Blade)

TEST(FormulaValue, IsAuthoredWithItsFormula) {
    const TemporaryFolder folder;
    const auto write = [&](const char* name, std::string_view text) { ReplaceFile(folder.path / name, text); };
    write("formulas/growing.json", R"({ "type": "AttributeFormulaObject", "formula": "base + base * OwnLevel" })");
    write("formulas/wrong.json", R"({ "type": "AttributeFormulaObject", "formula": "base * OwnLevle" })");
    // In this short form the parameter stands beside "formula" instead of in a "_parameters"
    // object.
    write("sword.json", R"({ "type": "Blade", "StaticsTag": { "IntAttribute": 3 }, "CharacteristicsTag": {
        "FloatAttribute": { "formula": "formulas/growing", "base": 5 } } })");
    // Each of the three formulas has a different mistake: a parameter the formula does not know, a
    // formula that does not exist and a misspelled member.
    write("dull.json", R"({ "type": "Blade", "CharacteristicsTag": { "FloatAttribute": {
        "_valueFormula": { "_formulaReference": "formulas/growing", "_parameters": { "base": 5, "bass": 1 } },
        "_minValueFormula": { "_formulaReference": "formulas/shrinking" },
        "_maxValueFormula": { "_formulaReference": "formulas/growing", "_paramters": {} } } } })");
    Application application{{.data = {}, .content = folder.path}};

    // Check returns the mistakes of all files together instead of stopping at the first, and
    // sword.json adds none.
    EXPECT_THAT(application.content->Check(),
                ElementsAre(HasSubstr("_valueFormula of FloatAttribute: the formula has no parameter \"bass\""),
                            HasSubstr("there is no content \"formulas/shrinking\""),
                            HasSubstr("a number has no \"_paramters\""),
                            HasSubstr("wrong.json: line 1, column 67: formula: no such formula node at \"OwnLevle\"")));

    const auto& sword = Content::Load<Blade>("sword");
    FloatAttribute& damage = *sword.GetAttribute<CharacteristicsTag, FloatAttribute>();
    // 5 + 5 * 3, with the 3 read from the sword's own StaticsTag.
    EXPECT_EQ(damage.Value(), 20);

    FloatAttribute saved, orphan;
    ReadJson(ToJson(damage), saved);
    EXPECT_EQ(saved.ValueFormula().GetParameter("base"), 5);
    // No content has this formula, so the saved "_value" serves in its place.
    ReadJson(R"({ "_valueFormula": { "_value": 7, "_formulaReference": "formulas/removed" } })", orphan);
    EXPECT_EQ(orphan.Value(), 7);
}

class BladesConfig : public BaseConfigWithIds<Blade> {
    REFLECTED(BladesConfig, BaseConfigWithIds<Blade>)
};
REGISTER(BladesConfig)

struct SavedFormula : testing::Test {
    // This body runs after folder and application are built, so the files appear when the
    // Application already exists. That works only because content is looked up when it is asked
    // for.
    SavedFormula() {
        ReplaceFile(folder.path / "growing.json",
                    R"({ "type": "AttributeFormulaObject", "formula": "10 + OwnLevel" })");
        ReplaceFile(folder.path / "blades.json", R"({ "type": "BladesConfig", "entries": { "Sabre": {
            "StaticsTag": { "IntAttribute": 3 }, "CharacteristicsTag": { "FloatAttribute": { "formula": "growing" } } } } })");
    }

    TemporaryFolder folder;
    Application application{{.data = {}, .content = folder.path}};
};

TEST_F(SavedFormula, KeepsTheEntryThatItReads) {
    const Blade& sabre = *Content::Load<BladesConfig>("blades").Datas().front();
    const std::string saved = ToJson(sabre.GetAttribute<CharacteristicsTag, FloatAttribute>()->ValueFormula());
    const auto number = FromJson<FormulaValue>(saved);
    // The level changes after saving and loading, so 14 shows that the number reads the live
    // entry; a stored level would give 13.
    sabre.GetAttribute<StaticsTag, IntAttribute>()->SetValue(4);
    EXPECT_EQ(number.Value(), 14);
}

TEST_F(SavedFormula, ReadsEveryFormOfAReference) {
    // The formula gives 10 without an owner and 13 with Sabre, whose level is 3. A usable "guid"
    // wins over "AssetGUID", and a null one gives way to it. An empty or blank formula reference
    // leaves the plain 1, and a missing entry counts as no owner.
    const std::pair<const char*, float> cases[] = {
        {R"({"_value": 1, "_formulaReference": {"m_AssetGUID": "growing"}})", 10},
        {R"({"_value": 1, "_formulaReference": {"AssetGUID": "gone", "guid": "growing"}})", 10},
        {R"({"_value": 1, "_formulaReference": {"guid": null, "AssetGUID": "growing"}})", 10},
        {R"({"_value": 1, "_formulaReference": {}})", 1},
        {R"({"_value": 1, "_formulaReference": "  "})", 1},
        {R"({"_formulaReference": "growing", "_attributableReference": {"guid": "blades#Sabre"}})", 13},
        {R"({"_formulaReference": "growing", "_attributableReference": "blades#Gone"})", 10},
    };
    for (const auto& [text, value] : cases) EXPECT_EQ(FromJson<FormulaValue>(text).Value(), value) << text;
    // A reference of the wrong kind is an error, unlike an empty one.
    EXPECT_THROW(FromJson<FormulaValue>(R"({"_formulaReference": 5})"), FormatError);
}

}  // namespace game
