// Every template that has an entry is tested here, without a line of its own.
#include <gmock/gmock.h>

#include "engine/content/content.h"
#include "game/items/item.h"
#include "game/items/items_config.h"
#include "game/progression/cases/cases_config.h"
#include "game/screens/shell/main_menu_screen.h"
#include "game/shop/offers/offers_config.h"
#include "playtest/game/screen_preview.h"
#include "tests/game/screens/menu_test.h"

namespace game {
namespace {

// The parameter is the number of frames that each first load takes.
struct AllScreensTest : MenuTest, testing::WithParamInterface<int> {
    template <class Condition>
    bool WaitUntil(Condition isMet) {
        // The condition is asked before each frame, so one that is already met costs no frame. It
        // is asked again at the end and must therefore bear repeated calls.
        for (int frame = 0; frame < 600 && !isMet(); ++frame) application->Frame();
        return isMet();
    }
    void Open(const Type& type, UiLayers layer) {
        const Task<UiElement*> opening = playtest::OpenScreen(&type);
        // A failed assertion leaves this method but not its caller, which goes on to Close.
        ASSERT_TRUE(WaitUntil([&] { return opening.IsDone(); }));
        UiElement* screen = nullptr;
        // The result throws what went wrong while the screen was opening, and here that fails the
        // test with the screen's name in the trace.
        ASSERT_NO_THROW(screen = opening.GetResult());
        EXPECT_EQ(screen->GetType().name, type.name) << "The entry names another class than the template has.";
        ASSERT_NE(screen->GetContainer(), nullptr);
        EXPECT_EQ(screen->GetContainer()->LayerOrder(), layer);
        Pass(0.5);
    }
    void Close(const Type& type) {
        // Hiding just begins here. The element stays known while it closes, so the next line waits
        // until it is gone.
        ui().HideAllUiElement(type);
        EXPECT_TRUE(WaitUntil([&] { return !ui().ContainsUiElement(type); })) << "It doesn't close.";
    }
};

TEST_P(AllScreensTest, OpenCloseAndOpenAgain) {
    Restart();
    // Set before the menu is awaited, so that the menu's own first loads take this long too.
    application->content->framesForEachLoad = GetParam();
    WaitForMenu();
    const auto& screens = ui().GetConfig().GetAll();
    // An empty list of screens would let the loop below pass without testing anything.
    ASSERT_TRUE(screens.Contains(&TypeOf<MainMenuScreen>()));
    for (const auto& [type, parameters] : screens) {
        SCOPED_TRACE(type->name);
        // Has to be asked before Close, which takes the element away.
        const bool isPartOfMenu = ui().ContainsUiElement(*type);
        Close(*type);
        for (int show = 0; show < 2; ++show) {  // The second show takes the element from the pool.
            Open(*type, parameters.Layer);
            Close(*type);
        }
        // Puts back what the menu consists of, so that the following screens open over a complete
        // menu.
        if (isPartOfMenu) Open(*type, parameters.Layer);
    }
}
INSTANTIATE_TEST_SUITE_P(Loads, AllScreensTest, testing::Values(0, 3),
                         [](const auto& test) { return test.param ? "Slow" : "Instant"; });

TEST_F(MenuTest, LoadsNoTemplateOfAScreenBeforeItsFirstShow) {
    // Without this check the one after the show would prove nothing, as the template could have
    // been loaded with the menu.
    EXPECT_FALSE(Content::IsLoaded("screens/shell/settings"));
    Play("open SettingsScreen");
    EXPECT_TRUE(Content::IsLoaded("screens/shell/settings"));
}

TEST_F(MenuTest, PreviewsFindTheirDataByName) {
    using playtest::FindPreviewData;
    EXPECT_NE(FindPreviewData("Kestrel").As<ItemData>(), nullptr);
    // The word "owned" asks for the player's item instead of the data that describes its kind.
    EXPECT_NE(FindPreviewData("owned Kestrel").As<Item>(), nullptr);
    EXPECT_NE(FindPreviewData("WoodenCaseOffer").As<OfferData>(), nullptr);
    EXPECT_NE(FindPreviewData("WoodenCase").As<CaseData>(), nullptr);
    // An unknown name throws instead of giving an empty result, so a typing mistake in a script is
    // noticed.
    EXPECT_THROW(FindPreviewData("Nothing"), std::invalid_argument);
    // All words after the screen's name are one text here, spaces included.
    Play("open MessagePopupScreen Good morning\n wait 0.5\n expect-text Window/Content/Text Good morning");
}

}  // namespace
}  // namespace game
