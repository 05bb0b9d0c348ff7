/*
 * Checks which language the game speaks, how labels follow a change of it, and whether the keys
 * that the project uses have a text. The first two tests run against the real sheet of texts, so
 * their expected words change with it. The last one reads the project's own sources and content
 * from disk, so it needs them beside the content folder.
 */
#include "game/services/localization/localization.h"

#include <gmock/gmock.h>

#include <regex>
#include <set>

#include "engine/base/files.h"
#include "engine/content/content.h"
#include "engine/content/content_folder.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/label.h"
#include "game/core/value_attributes.h"
#include "game/services/localization/localization_data.h"
#include "game/services/localization/translator.h"
#include "tests/game/authored.h"
#include "tests/game/game_test.h"

namespace game {

using testing::HasSubstr;
using testing::IsEmpty;

using LocalizationTest = GameTest;

TEST_F(LocalizationTest, SpeaksTheLanguageThatThePlayerChoseOrThatOfTheDevice) {
    const char* const cases[][2] = {{"ru", "RU"}, {"de", "EN"}, {"pl", "EN"}};
    for (const auto& [device, code] : cases) {
        KillAndRestart();
        // The application is already running here, so the device's language must not be read
        // before the first question for it.
        application->device.language = device;
        EXPECT_EQ(Localization::LanguageCode(), code) << device;
    }
    EXPECT_THAT(log, HasSubstr("DE is not defined in the localization registry. Switching to English as default."));
    // A language set by hand has to survive the restart.
    Localization::SetLanguage("RU");
    Restart();
    EXPECT_EQ(Localization::GetTranslation("Wall.Wall"), "Стена");
    // An unknown language falls back to English, while an unknown key gives an empty text and a
    // line in the log.
    EXPECT_EQ(Localization::GetTranslation("Wall.Wall", "XX"), "Wall");
    EXPECT_EQ(Localization::GetTranslation("Wall.Ball"), "");
    EXPECT_THAT(log, HasSubstr("Key: <color=cyan>Wall.Ball</color> doesn't exist."));
    // The translation key wins over the plain value.
    EXPECT_EQ(Authored<StringAttribute>(R"({ "_value": "wall", "_translationKey": "Wall.Wall" })")->Value(), "Стена");
}

TEST_F(LocalizationTest, LabelsFollowTheLanguage) {
    SceneObject& wall = SceneObject::Create("Wall");
    wall.ReplaceTransform<RectTransform>();
    Label& label = wall.AddComponent<Label>();
    // Switched off first, so that the translator gets its format and keys before it becomes
    // active.
    wall.SetActive(false);
    auto& translator = wall.AddComponent<FormattedTranslator>();
    ReadAuthored(R"({ "_formattedString": "{1} {0}!", "keys": ["Wall.Wall", "Meta.Upgrade"] })", translator);
    wall.SetActive(true);
    // No frame has run since the activation, so the text is set during it. {1} is the second key,
    // which puts "Upgrade" before "Wall".
    EXPECT_EQ(label.GetText(), "Upgrade Wall!") << "in the first picture already";
    Localization::SetLanguage("RU");
    EXPECT_EQ(label.GetText(), "Улучшить Стена!");
    Localization::ForceLanguage("EN");
    EXPECT_EQ(label.GetText(), "Upgrade Wall!");
    Localization::ShowLongest(true);
    // Of the two texts seen above the Russian one is longer, 15 characters against 13, and it is
    // shown although English is still forced.
    EXPECT_EQ(label.GetText(), "Улучшить Стена!");
}

// Wherever code or content writes "Section.Name" with a section of the sheet, it means a text.
TEST_F(LocalizationTest, EveryKeyThatIsUsedHasAText) {
    std::set<std::string> sections;
    for (const auto& [key, texts] : Content::Load<LocalizationData>("texts").translations)
        sections.insert(key.substr(0, key.find('.')));
    std::string anySection;
    // Joins the sections as alternatives, such as "Meta|Wall".
    for (const std::string& section : sections) anySection += (anySection.empty() ? "" : "|") + section;
    // Group 1 is a quoted key of a known section, group 3 the argument of GetTranslation and group
    // 4 a translation key in content; group 2 is just the section within group 1. Groups 3 and 4
    // also catch keys whose section doesn't exist. A key must end in a letter or digit, so a
    // beginning such as "Wall." is passed over.
    const std::regex key("\"((" + anySection + ")\\.[A-Za-z0-9_.]*[A-Za-z0-9])\"|GetTranslation\\(\"([^\"]+)\"|" +
                         "\"_translationKey\": *\"([^\"]+)\"");

    // Gathers them all, so that one run names every missing key with its file.
    std::vector<std::string> missing;
    const std::filesystem::path project = GetContentFolder().parent_path();
    for (const char* folder : {"content", "game"})
        for (const std::filesystem::path& file : ListFiles(project / folder)) {
            if (!std::set<std::string>{".json", ".cpp", ".h"}.contains(file.extension())) continue;
            const std::string text = ReadFile(project / folder / file);
            for (std::sregex_iterator found(text.begin(), text.end(), key), end; found != end; ++found)
                for (const int group : {1, 3, 4})
                    if ((*found)[group].matched && !Localization::KeyExist((*found)[group].str()))
                        missing.push_back(file.string() + ": " + (*found)[group].str());
        }
    EXPECT_THAT(missing, IsEmpty());
}

}  // namespace game
