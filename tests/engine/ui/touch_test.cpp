// Fingers on the screen, through the real input path.
#include "engine/base/register.h"
#include "engine/ui/controls.h"
#include "engine/ui/groups.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/layout_groups.h"
#include "engine/ui/list_box.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text_input.h"
#include "tests/engine/ui/ui_fixture.h"

namespace engine {

// Writes down what it is told.
class Witness : public UiComponent,
                public IPressHandler,
                public IClickHandler,
                public IHoverHandler,
                public IDragHandler {
    REFLECTED(Witness, UiComponent, IPressHandler, IClickHandler, IHoverHandler, IDragHandler)
public:
    std::string told;
    // Let a test answer the event as a real handler might: by refusing the click on press, or by
    // dropping the drag threshold before a drag begins.
    bool forbidsClicks = false, dragsAtOnce = false;

    void OnPress(PointerEvent& event) override {
        told += "press ";
        if (forbidsClicks) event.mayClick = false;
    }
    void OnRelease(PointerEvent&) override { told += "release "; }
    void OnClick(PointerEvent&) override { told += "click "; }
    void OnEnter(PointerEvent&) override { told += "enter "; }
    void OnExit(PointerEvent&) override { told += "exit "; }
    void OnDragPrepare(PointerEvent& event) override {
        if (dragsAtOnce) event.usesDragThreshold = false;
    }
    void OnDragBegin(PointerEvent&) override { told += "begin "; }
    void OnDrag(PointerEvent&) override { told += "drag "; }
    void OnDragEnd(PointerEvent&) override { told += "end "; }
};
REGISTER(Witness)

class TouchTest : public UiTest {
protected:
    template <class T>
    T& Make(std::string name, glm::vec2 position, glm::vec2 size, RectTransform* parent = nullptr) {
        // Position and size are in canvas units, while the tests touch in pixels, each two units
        // wide. An element of 200 by 100 at the origin thus reaches 50 pixels to either side of
        // Center and 25 up and down.
        RectTransform& rect = Add(std::move(name), parent).SetAnchoredPosition(position).SetSizeDelta(size);
        rect.GetObject().AddComponent<Image>();
        return rect.GetObject().AddComponent<T>();
    }
    static constexpr glm::vec2 Center{270, 480};  // pixels
};

TEST_F(TouchTest, TellsATapFromADrag) {
    auto& witness = Make<Witness>("Witness", {0, 0}, {200, 100});
    Tap(Center);
    EXPECT_EQ(witness.told, "enter press release click exit ");

    witness.told.clear();
    Touch(Center);
    Touch(Center + glm::vec2(4, 0));  // a finger is never still
    Touch(Center + glm::vec2(20, 0));
    Touch(Center + glm::vec2(80, 0));  // off the element
    Touch(Center + glm::vec2(80, 0), false);
    // Four pixels are still no drag. The step to 20 brings both the begin and the first drag. At
    // 80 the finger has left the element, which still gets the drag and the release, but no click.
    EXPECT_EQ(witness.told, "enter press begin drag exit drag release end ");

    witness.told.clear();
    witness.forbidsClicks = witness.dragsAtOnce = true;
    Touch(Center);
    Touch(Center + glm::vec2(1, 0));
    Touch(Center + glm::vec2(1, 0), false);
    // Without the threshold a single pixel begins the drag. The finger lifts while still on the
    // element, so the exit comes last.
    EXPECT_EQ(witness.told, "enter press begin drag release end exit ");
}

TEST_F(TouchTest, FeelsTheTopmostElement) {
    auto& low = Make<PushButton>("Low", {0, 0}, {200, 100});
    auto& high = Make<PushButton>("High", {50, 0}, {200, 100});
    int lows = 0, highs = 0;
    const auto a = low.OnPushed.Subscribe([&] { ++lows; });
    const auto b = high.OnPushed.Subscribe([&] { ++highs; });
    Tap(Center);
    EXPECT_EQ(highs, 1);
    // The upper button is shifted by 25 pixels, so here only the lower one lies under the finger.
    Tap(Center + glm::vec2(-40, 0));
    EXPECT_EQ(lows, 1);

    // A canvas of its own with a higher order lifts the lower button above its sibling, until it
    // inherits the sorting again.
    auto& canvasOfLow = low.GetObject().AddComponent<Canvas>();
    canvasOfLow.SetSorting(0, 1);
    Tap(Center);
    EXPECT_EQ(lows, 2);
    canvasOfLow.InheritSorting();
    Tap(Center);
    EXPECT_EQ(highs, 2);

    // The group lets touches through, so the button beneath gets them although this one is still
    // drawn above it.
    high.GetObject().AddComponent<AlphaGroup>().SetCatchesPointers(false);
    Tap(Center);
    EXPECT_EQ(lows, 3);
    canvas->GetObject().AddComponent<AlphaGroup>().SetInteractable(false);
    Tap(Center);
    // One group on the canvas switches off the buttons below it.
    EXPECT_EQ(lows, 3);
}

TEST_F(TouchTest, ScrollsAListOfAHundredRows) {
    auto& view = Make<ScrollView>("List", {0, 0}, {800, 1000});
    view.GetObject().AddComponent<RectMask>();
    // Anchored and pivoted at the top edge, the content grows downwards, and its anchored height
    // is the distance scrolled.
    auto& content = Add("Content", &view.GetRect()).SetAnchors({0, 1}, {1, 1}).SetPivot({0.5f, 1}).SetSizeDelta({0, 0});
    content.GetObject().AddComponent<VerticalGroup>().SetFills(true, false);
    content.GetObject().AddComponent<SizeFitter>().SetFit(SizeFitter::Fit::Free, SizeFitter::Fit::Preferred);
    view.SetContent(&content);
    std::string pushed;
    std::vector<Subscription> subscriptions;
    for (int i = 0; i < 100; ++i) {
        auto& row = Make<PushButton>("Row" + std::to_string(i), {0, 0}, {800, 100}, &content);
        row.GetObject().AddComponent<Image>();
        // The number is captured by value, because the loop variable changes and is gone when a
        // row is pushed.
        subscriptions.push_back(row.OnPushed.Subscribe([&, i] { pushed += std::to_string(i) + " "; }));
    }
    // The rows are arranged and the content gets its height here; before that there is nothing to
    // scroll.
    application.Frame();
    EXPECT_EQ(content.GetSize().y, 10000);
    EXPECT_EQ(view.GetNormalizedPosition().y, 1);

    // The list follows the finger from where it was when the drag began, and the row below it isn't pushed.
    Touch(Center);
    // This step begins the drag and doesn't count towards the distance. The next 150 pixels move
    // the list by 300 units.
    Touch(Center + glm::vec2(0, 10));
    Touch(Center + glm::vec2(0, 160));
    EXPECT_FLOAT_EQ(content.GetAnchoredPosition().y, 300);
    Touch(Center + glm::vec2(0, 160), false);
    EXPECT_EQ(pushed, "");
    EXPECT_GT(view.GetVelocity().y, 100);
    // Time enough for the list to glide to a stop after the release.
    for (int i = 0; i < 600; ++i) application.Frame();
    EXPECT_EQ(view.GetVelocity().y, 0);
    const float rest = content.GetAnchoredPosition().y;
    EXPECT_GT(rest, 400);

    // Where a player sees a row, there a tap pushes it.
    const int row = int((rest + 500) / 100);
    Tap(Center + glm::vec2(0, -0.1f));
    EXPECT_EQ(pushed, std::to_string(row) + " ");

    // Beyond its end it gives way, and springs back.
    view.SetNormalizedPosition({0, 0});
    // The content is 10000 high and the view 1000, so 9000 is the farthest it can rest.
    EXPECT_FLOAT_EQ(content.GetAnchoredPosition().y, 9000);
    Touch(Center);
    Touch(Center + glm::vec2(0, 10));
    Touch(Center + glm::vec2(0, 210));
    // The finger moves 400 units, but past the end the list follows only part of the way.
    EXPECT_GT(content.GetAnchoredPosition().y, 9100);
    EXPECT_LT(content.GetAnchoredPosition().y, 9300);
    Touch(Center + glm::vec2(0, 210), false);
    for (int i = 0; i < 200; ++i) application.Frame();
    EXPECT_NEAR(content.GetAnchoredPosition().y, 9000, 0.01);

    // Back at the top, one notch of the wheel downwards must scroll without any finger.
    view.SetNormalizedPosition({0, 1});
    application.input->Feed(WheelSample{.position = Center, .notches = {0, -1}});
    application.Frame();
    EXPECT_GT(content.GetAnchoredPosition().y, 50);
}

TEST_F(TouchTest, TellsScriptsWhatIsSeen) {
    Ui& ui = Ui::Current();
    auto& screen = Add("HomeScreen").Stretch();
    auto& play = Make<PushButton>("Play", {0, 200}, {300, 100}, &screen);
    Add("Text", &play.GetRect()).GetObject().AddComponent<Label>().SetText("<b>Play</b> now");
    auto shown = ui.FindShown("HomeScreen/Play");
    // The lines below read the result, so the test can't go on without it.
    ASSERT_TRUE(shown);
    EXPECT_EQ(shown->path, "Canvas/HomeScreen/Play");
    // 200 units above the middle are 100 pixels.
    EXPECT_EQ(shown->position, glm::vec2(270, 580));
    // The text comes from the label below the button, without its tags.
    EXPECT_EQ(shown->text, "Play now");
    EXPECT_TRUE(shown->pressable);
    EXPECT_TRUE(ui.FindShown("HomeScreen"));
    // Names are matched whole, not by their endings.
    EXPECT_FALSE(ui.FindShown("lay"));

    auto& cover = Make<Witness>("Cover", {0, 0}, {1080, 1920});
    // The cover lies on top and takes the touch, yet the button still counts as shown. It is
    // looked up anew each time, because an earlier result doesn't follow later changes.
    EXPECT_FALSE(ui.FindShown("Play")->pressable);
    cover.GetObject().SetActive(false);
    EXPECT_TRUE(ui.FindShown("Play")->pressable);
    play.SetInteractable(false);
    EXPECT_FALSE(ui.FindShown("Play")->pressable);
    // The list holds the button but not the screen around it, though that can be found by name.
    EXPECT_EQ(ui.ListShown().size(), 1u);
    auto& group = screen.GetObject().AddComponent<AlphaGroup>();
    group.SetAlpha(0);
    EXPECT_FALSE(ui.FindShown("Play"));
    group.SetAlpha(1);
    // Moves the screen beyond the canvas, which is 1080 units wide. Being outside hides the button
    // just as an alpha of 0 does.
    screen.SetAnchoredPosition({2000, 0});
    EXPECT_FALSE(ui.FindShown("Play"));
}

TEST_F(TouchTest, TypesIntoFields) {
    auto& field = Make<TextInput>("Name", {0, 0}, {400, 100});
    field.SetMaxLength(5);
    std::string finished;
    const auto onFinished = field.OnFinished.Subscribe([&](const std::string& text) { finished = text; });
    // Feeds a whole keystroke, down and up, and lets frames pass so that the field has handled it
    // before the next input.
    auto key = [&](Key pressed) {
        application.input->Feed(KeySample{pressed, true});
        application.input->Feed(KeySample{pressed, false});
        application.Frame();
        application.Frame();
    };
    Tap(Center);
    EXPECT_TRUE(application.input->wantsText);
    application.input->Feed(TextSample{"Жук"});
    application.Frame();
    key(Key::Left);
    key(Key::Backspace);
    application.input->Feed(TextSample{"abcdef"});
    application.Frame();
    // Left steps before the к and Backspace removes the у. Of the six new letters three fit beside
    // the two that remain; the limit counts characters, as Ж and к take two bytes each.
    EXPECT_EQ(field.GetText(), "Жabcк");
    // Touching elsewhere ends the typing, gives up the request for text and reports the final
    // text.
    Tap({10, 10});  // beside it
    EXPECT_FALSE(field.IsTyping());
    EXPECT_FALSE(application.input->wantsText);
    EXPECT_EQ(finished, "Жabcк");
}

TEST_F(TouchTest, SetsControlsWithOrWithoutEvents) {
    auto& toggle = Make<Toggle>("Toggle", {0, 300}, {100, 100});
    int changes = 0;
    const auto onToggle = toggle.OnChanged.Subscribe([&](bool) { ++changes; });
    toggle.SetOn(true, Notify::No);
    EXPECT_EQ(changes, 0);
    Tap(Center + glm::vec2(0, 150));
    // The silent change did take effect, so the tap turns the toggle off again and is the first
    // change to be reported.
    EXPECT_FALSE(toggle.IsOn());
    EXPECT_EQ(changes, 1);

    auto& slider = Make<Slider>("Slider", {0, 0}, {400, 60});
    slider.SetRange(0, 10);
    Touch(Center + glm::vec2(-50, 0));
    // The slider is 200 pixels wide, so 50 left of its middle is a quarter of the range.
    EXPECT_NEAR(slider.GetValue(), 2.5f, 1e-4f);
    Touch(Center + glm::vec2(50, 30));
    // Thirty pixels up is off the slider, but a finger that began on it keeps its hold. Beyond the
    // end the value stays at the maximum.
    EXPECT_NEAR(slider.GetValue(), 7.5f, 1e-4f);
    Touch(Center + glm::vec2(500, 30), false);
    EXPECT_EQ(slider.GetValue(), 10);
}

}  // namespace engine
