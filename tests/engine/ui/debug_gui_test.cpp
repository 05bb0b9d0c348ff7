/*
 * Operates a debug panel with simulated fingers and checks what it presses, scrolls and covers.
 * ButtonsPanel describes its controls anew in OnGui and keeps the results in public fields. The
 * fixture creates the panel, runs two frames, and then lets the tests find controls by name, tap
 * or drag them and read those fields.
 */
#include "engine/debug_gui/debug_gui.h"

#include "engine/base/register.h"
#include "engine/debug_gui/debug_panel.h"
#include "engine/ui/image.h"
#include "tests/engine/ui/ui_fixture.h"

namespace engine {
namespace {

// It has a slider and twenty buttons with one text, of which about six are in view.
class ButtonsPanel : public DebugPanel {
    REFLECTED(ButtonsPanel, DebugPanel)

public:
    std::vector<int> pressed;
    float value = 0;

private:
    float GetGuiScale(glm::vec2) const override { return 1.5f; }
    void OnGui(DebugGui& gui) override {
        gui.Box("Box", gui.GetSafeArea().corner, {200, 340}, [&] {
            gui.ScrollView(0, [&] {
                // The slider returns a value only when it has one to report; otherwise the old one
                // is kept.
                value = gui.Slider("Slider", value, 0, 1, 32).value_or(value);
                for (int i = 0; i < 20; ++i)
                    if (gui.Button("Button" + std::to_string(i), "Same")) pressed.push_back(i);
            });
        });
    }
};
REGISTER(ButtonsPanel)

struct DebugGuiTest : UiTest {
    DebugGuiTest() {
        application.Frame();
        application.Frame();
    }
    // Throws if the control isn't in view, so a wrong assumption about scrolling ends the test
    // here.
    glm::vec2 Find(std::string_view name) { return application.ui->FindShown(name).value().position; }
    void Drag(glm::vec2 from, glm::vec2 way) {
        // Eleven samples from start to end, so the finger is seen moving and doesn't jump.
        for (int step = 0; step <= 10; ++step) Touch(from + way * float(step) / 10.f);
        Touch(from + way, false);
        application.Frame();
    }

    ButtonsPanel& panel = SceneObject::Create("Panel").AddComponent<ButtonsPanel>();
};

TEST_F(DebugGuiTest, ATapPressesAndASwipeOnlyScrolls) {
    Tap(Find("Box/Button4"));
    EXPECT_FALSE(application.ui->FindShown("Button8"));
    // Starts on a button and moves up, which brings Button8 into view without pressing Button5.
    Drag(Find("Button5"), {0, 300});
    Tap(Find("Button8"));
    EXPECT_EQ(panel.pressed, (std::vector{4, 8}));
}

TEST_F(DebugGuiTest, AFingerOnTheSliderDoesNotScroll) {
    const glm::vec2 before = Find("Button0");
    Drag(Find("Slider"), {200, 30});
    EXPECT_EQ(panel.value, 1);
    EXPECT_EQ(Find("Button0"), before);
}

TEST_F(DebugGuiTest, OnlyAFingerThatBeginsOnThePanelOperatesIt) {
    const glm::vec2 button = Find("Button1"), beside{500, 100};
    Drag(beside, button - beside);
    Touch(beside);
    for (const bool touching : {true, false}) {
        application.input->Feed(FingerSample{.finger = 1, .touching = touching, .position = Find("Button2")});
        // The first finger stays down beside the panel, one step away and back, while a second one
        // taps Button2. Only that tap may count.
        Touch(beside + glm::vec2(touching));
    }
    EXPECT_EQ(panel.pressed, std::vector{2});
}

TEST_F(DebugGuiTest, CoversTheCanvasWhileEnabledAndKeepsToTheSafeArea) {
    Add("Backdrop").SetAnchors({0, 0}, {1, 1}).GetObject().AddComponent<Image>();
    const glm::vec2 button = Find("Button1");
    application.screen.safeMin.x = 30;
    application.screen.safeMax.y -= 60;
    application.Frame();
    EXPECT_EQ(Find("Button1"), button + glm::vec2(30, -60));
    // The panel keeps the Backdrop from being found here even though its controls have moved.
    // Disabling it below takes effect without another frame.
    EXPECT_TRUE(application.ui->FindAt(button).empty());

    panel.SetEnabled(false);
    EXPECT_EQ(application.ui->FindAt(button).size(), 1u);
    EXPECT_FALSE(application.ui->FindShown("Button1"));
}

}  // namespace
}  // namespace engine
