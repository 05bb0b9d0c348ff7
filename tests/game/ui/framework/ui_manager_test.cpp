/*
 * Shows and hides elements through UiManager on two layers, Main and Popups, and checks which
 * instance comes back, where it sits and what a lookup finds. The templates and the config that
 * ties them to their classes are written by the fixture before the canvas is shown. The screen
 * fades in and out, so tests can act while it is still leaving; the rows have no such steps and
 * come and go within a call. Further tests cover steps and assets that fail.
 */
#include "game/ui/framework/ui_manager.h"

#include <gmock/gmock.h>

#include "engine/base/register.h"
#include "engine/ui/groups.h"
#include "game/services/assets/assets_manager.h"
#include "game/services/scene_data/data_manager.h"
#include "game/services/touch/input_manager.h"
#include "game/ui/framework/data_view.h"
#include "tests/game/authored.h"
#include "tests/game/ui/framework/screen_test.h"

namespace game {

class TestScreen : public AbstractScreen {
    REFLECTED(TestScreen, AbstractScreen)
};
class TestRow : public UiElement {
    REFLECTED(TestRow, UiElement)
};
class TestPanel : public UiElement {
    REFLECTED(TestPanel, UiElement)
};
// A hide step that fails when it is brought to its end.
class TestFailure : public Behaviour {
    REFLECTED(TestFailure, Behaviour)
    void Finish() override { throw std::runtime_error("the panel is stuck"); }
};
REGISTER(TestScreen)
REGISTER(TestPanel)
REGISTER(TestFailure)
REGISTER(TestRow)

namespace {

struct UiManagerTest : ScreenTest {
    UiManagerTest() {
        // Appearing takes 0.2 s and leaving 0.5 s. The waits in the tests are measured against
        // these two.
        Write("screen", R"({ "name": "Screen", "transform": "RectTransform", "size": [600, 600],
            "components": [ { "type": "Image" }, { "type": "AlphaGroup" },
                { "type": "TestScreen",
                  "_showBehaviours": [ { "type": "FadeBehaviour", "_alphaGroup": "#", "_duration": 0.2 } ],
                  "_hideBehaviours": [ { "type": "FadeBehaviour", "_alphaGroup": "#", "_startAlfa": 1, "_endAlfa": 0,
                                         "_duration": 0.5 } ] } ] })");
        Write("row", R"({ "name": "Row", "transform": "RectTransform", "components": [ { "type": "TestRow" } ] })");
        Write("panel", R"({ "name": "Panel", "transform": "RectTransform", "components": [
            { "type": "TestPanel", "_hideBehaviours": [ { "type": "TestFailure" } ] } ] })");
        Write("ui", R"({ "type": "UiConfig", "_elementsContracts": {
            "TestScreen": { "Contract": { "_assetReference": "screen" }, "IsSingleton": true },
            "TestPanel": { "Contract": { "_assetReference": "panel" } },
            "TestRow": { "Contract": { "_assetReference": "row" } } } })");
        Write("game_scope", R"({ "components": [ { "type": "GameScope", "_servicesInstallers": [
            { "service": "DataManager" }, { "service": "AssetsManager" }, { "service": "InputManager" },
            { "service": "UiManager", "with": ["ui"] } ] } ] })");
        Add<DataManager>();
        Add<AssetsManager>();
        Add<InputManager>();
        Add<UiManager>();
        // The orders 8 and 9 are where the tests find UiLayers::Screens and UiLayers::Popups.
        Show(R"({ "name": "Main", "components": [ { "type": "UiContainer", "_layerOrder": 8 } ] },
                { "name": "Popups", "components": [ { "type": "UiContainer", "_layerOrder": 9 } ] })");
    }
    UiManager& ui() { return Get<UiManager>(); }
    TestScreen* ShowScreen() {
        const auto shown = ui().ShowUiElement<TestScreen>(UiLayers::Screens);
        // Longer than the fade of 0.2 s, so the screen is returned fully visible.
        Pass(0.5);
        return shown.GetResult();
    }
};

TEST_F(UiManagerTest, ShowsOneOfAScreen) {
    std::vector<AbstractScreen*> told;
    const auto onShowed = ui().OnScreenShowed.Subscribe([&](AbstractScreen* screen) { told.push_back(screen); });
    TestScreen* screen = ui().ShowUiElement<TestScreen>(UiLayers::Screens).GetResult();
    EXPECT_EQ(screen->GetObject().GetParent()->GetName(), "Main");
    // The result is there while the fade still runs: a show is done when the element is in place,
    // not when its show steps are.
    EXPECT_LT(screen->GetObject().GetComponent<AlphaGroup>()->GetAlpha(), 1);
    Pass(0.2);

    // The screen is a singleton by its config, so a second show moves the same instance to the
    // other layer.
    EXPECT_EQ(ui().ShowUiElement<TestScreen>(UiLayers::Popups).GetResult(), screen);
    EXPECT_EQ(screen->GetObject().GetParent()->GetName(), "Popups");
    EXPECT_EQ(screen->GetObject().GetComponent<AlphaGroup>()->GetAlpha(), 1);  // it didn't appear anew
    // No container has the order 5, and the row ends up in the one for Screens.
    EXPECT_EQ(ui().ShowUiElement<TestRow>(UiLayers{5}).GetResult()->GetContainer(),
              ui().GetUiContainer(UiLayers::Screens));
    // The event fires for each show, also for the repeated one. The row isn't a screen, so it is
    // reported as null.
    EXPECT_EQ(told, (std::vector<AbstractScreen*>{screen, screen, nullptr}));
    // Asking by the base class alone finds nothing. LooksAndHidesWithinOneLayer gets its screen as
    // an AbstractScreen by naming the exact type as well.
    EXPECT_EQ(ui().GetUiElement<AbstractScreen>(), nullptr);
}

TEST_F(UiManagerTest, ShowsAgainWhatIsLeaving) {
    TestScreen* screen = ShowScreen();
    ui().HideUiElement<TestScreen>();
    // Leaves the fade of 0.5 s unfinished, so everything up to the next Pass meets a screen on its
    // way out.
    Pass(0.2);
    EXPECT_TRUE(screen->IsExecutedBehaviours());
    ui().HideUiElement<TestScreen>();
    const auto again = ui().ShowUiElement<TestScreen>(UiLayers::Screens);
    EXPECT_FALSE(again.IsDone());
    // The second request gets null at once and doesn't disturb the one that waits.
    EXPECT_EQ(ui().ShowUiElement<TestScreen>(UiLayers::Screens).GetResult(), nullptr);  // one show at a time
    Pass(0.1);
    // Only 0.3 s have passed since the first hide, less than its fade takes. The repeated requests
    // have cut it short.
    EXPECT_EQ(again.GetResult(), screen);  // the instance that was handed back
    EXPECT_TRUE(screen->GetObject().IsActive());
    // Time enough for a leftover of the hide to fade or remove the screen again.
    Pass(1);
    EXPECT_EQ(ui().GetUiElement<TestScreen>(), screen);
    EXPECT_EQ(screen->GetObject().GetComponent<AlphaGroup>()->GetAlpha(), 1);

    ui().HideUiElement<TestScreen>();
    Pass(0.3);
    ui().HideUiElement<TestScreen>();  // a second tap on its button
    Pass(0.3);
    // 0.6 s after the first hide the screen is gone; the second hide neither starts the fade anew
    // nor brings the screen back.
    EXPECT_FALSE(ui().ContainsUiElement<TestScreen>());
    EXPECT_FALSE(screen->GetObject().IsActive());

    ui().HideUiElement(screen);  // by an owner who doesn't know that it has left
    // The late hide did no harm, and the instance that had left is used again. It had faded to 0,
    // so the alpha of 1 shows that its show steps ran once more.
    EXPECT_EQ(ShowScreen(), screen);
    EXPECT_EQ(screen->GetObject().GetComponent<AlphaGroup>()->GetAlpha(), 1);
}

TEST_F(UiManagerTest, HidesAllOfAClassWhateverFails) {
    ExpectError("the panel is stuck");
    ExpectError("Failed to load addressable asset");
    for (int i = 0; i < 3; ++i) ui().ShowUiElement<TestRow>(UiLayers::Screens).Forget();
    UiElement* panel = ui().ShowUiElement<TestPanel>(UiLayers::Screens).GetResult();
    // Three rows and the panel.
    EXPECT_EQ(ui().GetUiContainer(UiLayers::Screens)->GetElements().size(), 4u);
    ui().HideAllUiElements<TestRow>();
    EXPECT_EQ(ui().GetUiContainer(UiLayers::Screens)->GetElements(), std::vector<UiElement*>{panel});
    // The panel's only hide step throws. The error goes to the log and the panel leaves all the
    // same, so a broken step can't leave an element stuck on the screen.
    ui().HideUiElement(panel);
    EXPECT_FALSE(ui().ContainsUiElement<TestPanel>());
    EXPECT_THAT(log, testing::HasSubstr("the panel is stuck"));
    // The config has no contract for this class. Unlike a failing step, this error reaches the
    // caller, when the result is taken.
    EXPECT_THROW(ui().ShowUiElement<BaseDataContainer>(UiLayers::Screens).GetResult(), std::exception);
}

TEST_F(UiManagerTest, ShowsAnElementWhoseShowStepsCannotBePrepared) {
    ExpectError("an empty reference is used");
    // Replaces the template before this test has loaded a row. Its animation step names no
    // animation, which is the error expected above.
    Write("row", R"({ "transform": "RectTransform", "components": [
        { "type": "TestRow", "_showBehaviours": [ { "type": "PlayAnimationBehaviour" } ] } ] })");
    const TestRow* row = ui().ShowUiElement<TestRow>(UiLayers::Screens).GetResult();
    // The steps are lost but the row is shown.
    EXPECT_EQ(row->GetContainer(), ui().GetUiContainer(UiLayers::Screens));
}

TEST_F(UiManagerTest, LooksAndHidesWithinOneLayer) {
    UiContainer *main = ui().GetUiContainer(UiLayers::Screens), *popups = ui().GetUiContainer(UiLayers::Popups);
    TestScreen* screen = ShowScreen();
    for (UiContainer* layer : {main, popups}) ui().ShowUiElement<TestRow>(layer).Forget();
    EXPECT_EQ(ui().GetUiElement<AbstractScreen>(main, TypeOf<TestScreen>()), screen);
    // The type that is looked for and the type wanted back don't fit together, which gives null
    // here. GetElements on a container throws for such a pair.
    EXPECT_EQ(ui().GetUiElement<TestRow>(TypeOf<TestScreen>()), nullptr);
    EXPECT_FALSE(ui().ContainsUiElement<TestScreen>(popups));
    EXPECT_EQ(main->GetElements<AbstractScreen>(), std::vector<AbstractScreen*>{screen});
    EXPECT_THROW(main->GetElements<AbstractScreen>(TypeOf<TestRow>()), std::invalid_argument);

    // Each layer has one row. After this the only one left is in popups.
    ui().HideAllUiElements<TestRow>(main);
    EXPECT_FALSE(main->ContainsElement<TestRow>());
    // A disabled container is passed over: its row isn't found, and HideAllUiElements leaves it
    // alone even when given that container. Enabled again, it still has the row.
    popups->SetEnabled(false);
    EXPECT_FALSE(ui().ContainsUiElement<TestRow>());
    ui().HideAllUiElements(popups);
    popups->SetEnabled(true);
    EXPECT_TRUE(ui().ContainsUiElement<TestRow>());
}

}  // namespace
}  // namespace game
