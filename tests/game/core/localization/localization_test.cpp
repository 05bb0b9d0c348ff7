/*
 * Tests the way from a sheet of texts to what a label shows. A language comes from the player's
 * choice or the device, a key is looked up in the selected sheet, and translator components write
 * the result into their label whenever the language changes. Missing languages, keys and sheets
 * are only logged, while malformed sheets and format strings throw. The last test searches code
 * and content for keys, so a new key needs a text before it is used.
 */
#include "game/core/localization/localization.h"

#include <gmock/gmock.h>

#include <set>

#include "engine/content/content_folder.h"
#include "engine/input/input.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/label.h"
#include "game/core/attributes/value_attributes.h"
#include "game/core/localization/localization_io.h"
#include "game/core/localization/translator.h"
#include "tests/game/authored.h"
#include "tests/game/game_test.h"
#include "tests/game/sources.h"

namespace game {

using testing::HasSubstr;
using testing::IsEmpty;

using LocalizationTest = GameTest;

TEST_F(LocalizationTest, SpeaksTheLanguageThatThePlayerChoseOrThatOfTheDevice) {
    ExpectError("is not defined in the localization registry");
    ExpectError("Wall.Ball");
    const char* const cases[][2] = {{"ru", "RU"}, {"de", "EN"}, {"pl", "EN"}, {"zh-Hant", "EN"}};
    for (const auto& [device, code] : cases) {
        KillAndRestart();
        // The device language is set after the restart and still counts, so it is read no earlier
        // than the first question for a language.
        application->device.language = device;
        EXPECT_EQ(Localization::LanguageCode(), code) << device;
    }
    EXPECT_THAT(log, HasSubstr("DE is not defined in the localization registry. Switching to English as default."));
    EXPECT_THAT(log, HasSubstr("ZH-TW is not defined"));
    Localization::SetLanguage("RU");
    // The chosen language has to survive a restart, unlike the guesses from the device above.
    Restart();
    EXPECT_EQ(Localization::GetTranslation("Wall.Wall"), "Стена");
    EXPECT_EQ(Localization::GetTranslation("Wall.Wall", "EN"), "Wall");
    // An unknown language code falls back to the English text, whereas an unknown key gives an
    // empty one.
    EXPECT_EQ(Localization::GetTranslation("Wall.Wall", "XX"), "Wall");
    EXPECT_EQ(Localization::GetTranslation("Wall.Ball"), "");
    EXPECT_THAT(log, HasSubstr("Key: <color=cyan>Wall.Ball</color> doesn't exist."));
    EXPECT_EQ(Authored<StringAttribute>(R"({ "_value": "wall", "_translationKey": "Wall.Wall" })")->Value(), "Стена");
}

TEST_F(LocalizationTest, LabelsFollowTheLanguage) {
    ExpectError("doesn't fit its keys");
    SceneObject& wall = SceneObject::Create("Wall");
    wall.ReplaceTransform<RectTransform>();
    Label& label = wall.AddComponent<Label>();
    // The object sleeps while the translator is added and filled, so that its format and keys are
    // complete when it wakes.
    wall.SetActive(false);
    auto& translator = wall.AddComponent<FormattedTranslator>();
    // The numbers are positions in the list of keys: {1} is "Upgrade" and {0} is "Wall", which
    // gives "Upgrade Wall!".
    ReadAuthored(R"({ "_formatedString": "{1} {0}!", "keys": ["Wall.Wall", "Meta.Upgrade"] })", translator);
    wall.SetActive(true);
    EXPECT_EQ(label.GetText(), "Upgrade Wall!") << "in the first picture already";
    Localization::SetLanguage("RU");
    EXPECT_EQ(label.GetText(), "Улучшить Стена!");

    wall.SetActive(false);
    Localization::SetLanguage("EN");
    wall.SetActive(true);
    EXPECT_EQ(label.GetText(), "Upgrade Wall!") << "a pooled label catches up";

    // A disabled translator no longer follows the language, but a direct call of Translate() still
    // works, as shown below.
    translator.SetEnabled(false);
    Localization::SetLanguage("RU");
    EXPECT_EQ(label.GetText(), "Upgrade Wall!");

    // Doubled braces stand for a literal one, so this is "{", the first text and "}".
    translator.SetFormattedString("{{{0}}}");
    translator.Translate("EN");
    EXPECT_EQ(label.GetText(), "{Wall}");
    // With two keys the highest position is 1, so {2} is out of range; the others have an unpaired
    // brace or no number.
    for (const char* format : {"{2}", "{0", "0}", "{}", "{"}) {
        translator.SetFormattedString(format);
        EXPECT_THROW(translator.Translate(), FormatError) << format;
    }

    ExpectError("Key: <color=cyan>Wall.Ball</color> doesn't exist.");
    wall.AddComponent<Translator>().SetKey("Wall.Ball");
}

#ifndef NDEBUG
TEST_F(LocalizationTest, KeysShowOtherLanguagesAndTheLongestTexts) {
    const auto press = [&](Key key) {
        application->input->OnKey.Raise(KeySample{.key = key, .down = true});
        return Localization::GetTranslation("Meta.Upgrade");
    };
    EXPECT_TRUE(Localization::IsValid());
    EXPECT_EQ(press(Key::L), "Upgrade");
    EXPECT_EQ(press(Key::O), "Улучшить");
    // The same key gives different languages in this press and the next, so each result depends on
    // the presses before it and their order matters.
    EXPECT_EQ(press(Key::L), "Улучшить");
    EXPECT_EQ(press(Key::L), "Upgrade");
}
#endif

TEST_F(LocalizationTest, AnotherSheetBringsOtherTextsAndBrokenSheetsAreRefused) {
    EXPECT_TRUE(Localization::KeyExist("Wall.Wall"));
    // A sheet has a name, its language codes, and for each key one text per language. Here the
    // code is in lower case and has to work too.
    LocalizationIO::Data()->sheetVersions.push_back({"Draft", {"en"}, {{"Hello", {"Hi"}}}, {}});
    LocalizationIO::SelectSheet(LocalizationIO::SheetIndexOf("Draft"));
    // Selecting a sheet that does not exist must leave the draft in place.
    LocalizationIO::SelectSheet(7);
    EXPECT_EQ(Localization::GetTranslation("Hello"), "Hi");
    EXPECT_FALSE(Localization::KeyExist("Wall.Wall"));

    // In turn: two codes that differ only in case, one key given twice, and a key with one text
    // for two languages.
    const LocalizationSheet broken[] = {{"code", {"EN", "en"}, {}, {}},
                                        {"key", {"EN"}, {{"A", {"a"}}, {"A", {"b"}}}, {}},
                                        {"text", {"EN", "RU"}, {{"A", {"a"}}}, {}}};
    for (const LocalizationSheet& sheet : broken) EXPECT_THROW(LocalizationSet{sheet}, FormatError) << sheet.name;
}

TEST_F(LocalizationTest, AGameWithoutTextsSaysSoAndGoesOn) {
    ExpectError("No valid Localization dataset");
    ExpectError("Wall.Wall");
    LocalizationIO::Data()->sheetVersions.clear();
    EXPECT_EQ(Localization::GetTranslation("Wall.Wall"), "");
    EXPECT_THAT(log, HasSubstr("No valid Localization dataset could be load."));
}

// Wherever code or content writes "Section.Name", it means a text, also when no text has that section.
TEST_F(LocalizationTest, EveryKeyThatIsUsedHasAText) {
    const std::set<std::string> sectionsOfSaves{"KelvaraTessik", "PurchaseProtection", "Purchases", "SupportReport"};
    // Both parts must begin with a capital, so "Wall.Wall" is found but a file name such as
    // "Wall.png" is not.
    const std::string dotted = R"re("([A-Z]\w+\.[A-Z][\w.]*[A-Za-z0-9])")re";
    const std::pair<const char*, std::string> searches[] = {
        {"game", dotted},
        {"game", R"re(GetTranslation\( *"([^"]+)" *[,)])re"},
        {"content", dotted},
        {"content", R"re((?:"_translationKey"|Translator"[^}]*"key"): *"([^"]+)")re"},
    };
    for (const auto& [folder, pattern] : searches) {
        const std::vector<Mention> mentions = FindMentions(folder, pattern);
        // A pattern that finds nothing would pass the loop below without checking a single key.
        EXPECT_FALSE(mentions.empty()) << pattern;
        for (const auto& [file, key] : mentions)
            EXPECT_TRUE(Localization::KeyExist(key) || sectionsOfSaves.contains(key.substr(0, key.find('.'))))
                << file << " names the text " << key;
    }
}

}  // namespace game
