// Every screen shows its texts whole, in each language, on a long phone and on a wide tablet with a notch.
#include <gmock/gmock.h>

#include "engine/content/content.h"
#include "engine/ui/label.h"
#include "game/core/localization/localization.h"
#include "game/screens/shell/settings_screen.h"
#include "playtest/game/screen_preview.h"
#include "playtest/script/cut_texts.h"
#include "playtest/script/elements.h"
#include "tests/game/screens/menu_test.h"

namespace game {
namespace {

// The parameter is the size of the screen.
struct TextsTest : MenuTest, testing::WithParamInterface<glm::ivec2> {
    static constexpr int Notch = 44;
    // Opening may take several frames, so they are run until it is done, but no more than 600. The
    // rest of the time lets the screen settle before its texts are measured.
    void Show(const Type& type) {
        const Task<UiElement*> opening = playtest::OpenScreen(&type);
        for (int frame = 0; frame < 600 && !opening.IsDone(); ++frame) application->Frame();
        Pass(1.5);
    }
};

TEST_P(TextsTest, AreReadWhole) {
    Restart();
    // The size is set between the restart and the menu, so that the menu is laid out for it. On
    // the phone the safe area ends at 800 - 44 = 756.
    application->screen = {.size = GetParam(), .safeMax = GetParam() - glm::ivec2(0, Notch)};
    WaitForMenu();
    for (const std::string& language : Localization::LanguageCodes()) {
        Localization::SetLanguage(language);
        for (const auto& [type, parameters] : ui().GetConfig().GetAll()) {
            // What is already there belongs to the menu. It is checked in place and not hidden,
            // because the next screens open above it.
            const bool isPartOfMenu = ui().ContainsUiElement(*type);
            if (!isPartOfMenu) Show(*type);
            EXPECT_THAT(playtest::ListCutTexts(), testing::IsEmpty()) << type->name << " in " << language;
            if (!isPartOfMenu) ui().HideAllUiElement(*type);
            Pass(0.5);
        }
    }
}
// Test names allow no punctuation, so the width alone names a size and has to be unique.
INSTANTIATE_TEST_SUITE_P(Sizes, TextsTest, testing::Values(glm::ivec2(360, 800), glm::ivec2(768, 1024)),
                         [](const auto& test) { return std::to_string(test.param.x); });

TEST_F(MenuTest, FindsTextThatIsTooLongForItsButton) {
    Label* const label = playtest::FindActive("Home/Safe/Play").at(0)->GetComponentInChildren<Label>();
    label->SetText("Donaudampfschifffahrtsgesellschaftskapitän");
    Pass(0.1);
    EXPECT_THAT(playtest::ListCutTexts(), testing::ElementsAre(testing::HasSubstr("Home/Safe/Play")));
}

TEST_F(MenuTest, FindsTextThatFallsOutOfItsPopup) {
    const UiElement* const settings = ui().ShowUiElement<SettingsScreen>(UiLayers::Popups).GetResult();
    // One row more than the popup has room for pushes the version out at the bottom.
    SceneObject::Instantiate(Content::Load<SceneObject>("screens/shell/settings_row"),
                             settings->GetObject().FindBelow("Content"));
    Pass(0.1);
    EXPECT_THAT(playtest::ListCutTexts(), testing::Contains(testing::HasSubstr("Content/Version")));
}

}  // namespace
}  // namespace game
