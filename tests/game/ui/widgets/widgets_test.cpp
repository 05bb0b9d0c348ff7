// The small widgets of the menus, laid out and touched without a screen.
#include "engine/base/register.h"
#include "engine/ui/image.h"
#include "game/ui/animations/flash_animation.h"
#include "game/ui/animations/pulse_animation.h"
#include "game/ui/widgets/auto_scroller.h"
#include "game/ui/widgets/clamped_growing_text_controller.h"
#include "game/ui/widgets/close_button_position_controller.h"
#include "game/ui/widgets/numbers_format.h"
#include "game/ui/widgets/reward_panel.h"
#include "game/ui/widgets/scroll_snap.h"
#include "game/ui/widgets/selectables_handler.h"
#include "game/ui/widgets/size_fitters.h"
#include "game/ui/widgets/text_typer.h"
#include "tests/game/ui/framework/screen_test.h"

namespace game {

// A bare selectable that shows what the handler does to it. IsSelected reports the authored first
// choice and doesn't follow Select or Deselect; the current state is in isOn.
class Tab : public Component, public ISelectable {
    REFLECTED(Tab, Component, ISelectable)
    static void Describe(Fields<Tab>& fields) { fields("first", &Tab::isFirst); }

public:
    bool IsSelected() const override { return isFirst; }
    void Select() override {
        // Set before the event, because the handler may answer by deselecting this very tab. Set
        // afterwards, it would undo that.
        isOn = true;
        OnSelected.Raise(*this);
    }
    void Deselect() override { isOn = false; }

    bool isFirst = false, isOn = false;
};
REGISTER(Tab)

namespace {

using WidgetsTest = ScreenTest;

TEST_F(WidgetsTest, FitsSizesToContentUpToALimit) {
    Show(R"({ "name": "Box", "components": [ { "type": "HorizontalGroup" },
                { "type": "CustomContentSizeFitter", "width": "Preferred", "limitWidth": true, "rect": "#Box" } ],
              "children": [ { "name": "In", "size": [620, 10] } ] },
            { "name": "Grid", "components": [
                { "type": "GridGroup", "limit": "Columns", "limitCount": 3, "cellSize": [50, 100], "spacing": [0, 10],
                  "padding": [0, 5, 0, 5] },
                { "type": "GridLayoutSizeFitter", "_gridLayout": "#Grid", "_gridTransform": "#Grid" } ] },
            { "name": "Column", "components": [
                { "type": "VerticalGroup", "spacing": 10, "padding": [0, 1, 0, 2] },
                { "type": "VerticalLayoutSizeFitter", "_layoutGroup": "#Column", "_layoutTransform": "#Column" } ],
              "children": [ { "size": [10, 100], "children": [ { "size": [10, 20] } ] },
                            { "size": [10, 400], "active": false } ] })");
    auto& box = Find<CustomContentSizeFitter>("Box");
    // The content is 620 wide, but no limit is authored and the default of 500 holds it back. With
    // 700 allowed, the box takes the full 620 at once.
    EXPECT_EQ(box.GetRect().GetSize().x, 500);
    box.SetMaxWidth(700);
    EXPECT_EQ(box.GetRect().GetSize().x, 620);

    auto& grid = Find<GridLayoutSizeFitter>("Grid");
    // Seven cells in three columns need three rows. Each row counts its cell and its spacing, also
    // the last: 3 * (100 + 10) + 10 of padding = 340. Without cells only the padding is left.
    grid.FitToContent(7);
    EXPECT_EQ(Find<RectTransform>("Grid").GetSize().y, 340);
    grid.FitToContent(0);
    EXPECT_EQ(Find<RectTransform>("Grid").GetSize().y, 10);
    // A flexible grid has no fixed number of columns to divide by, so the fitter refuses it with
    // an exception.
    Find<GridGroup>("Grid").SetLimit(GridGroup::Limit::Flexible, 1);
    EXPECT_THROW(grid.FitToContent(1), std::out_of_range);

    Find<VerticalLayoutSizeFitter>("Column").FitToContent();
    // The child of the child counts too, with its own spacing, while the inactive 400 is left out:
    // 100 + 20 + 2 * 10 + 3 of padding = 143.
    EXPECT_EQ(Find<RectTransform>("Column").GetSize().y, 100 + 20 + 2 * 10 + 3);
}

TEST_F(WidgetsTest, TypesLetterByLetter) {
    Show(R"({ "name": "Text", "components": [ { "type": "Label", "text": "<b>Wall</b>" },
                { "type": "TextTyper", "_textComponent": "#Text", "_typeDelay": 0.1 } ] })");
    auto& label = Find<Label>("Text");
    auto& typer = Find<TextTyper>("Text");
    std::string told;
    const auto onStart = typer.OnTypingStart.Subscribe([&] { told += "start "; });
    const auto onEnd = typer.OnTypingEnd.Subscribe([&] { told += "end "; });
    // Typing goes on while the game is paused, so it can't use the scaled clock.
    application->clock->SetTimeScale(0);
    typer.StartTyping();
    // The first letter shows at once and the second after 0.1, which makes two at 0.18. The third
    // would come at 0.2.
    Pass(0.18);
    EXPECT_EQ(label.GetShownCharacters(), 2);
    // A new start in the middle ends the running one first, so every "start" in the record gets
    // its "end".
    typer.StartTyping();
    Pass(0.5);
    // Only the four visible letters count, not the tags around them.
    EXPECT_EQ(label.GetShownCharacters(), 4);
    EXPECT_FALSE(typer.IsTyping());
    typer.StartTyping();
    Pass(0.1);
    // Hiding the typer in the middle of a word ends the typing and shows the whole text.
    typer.GetObject().SetActive(false);
    EXPECT_EQ(label.GetShownCharacters(), Label::All);
    EXPECT_EQ(told, "start end start end start end ");

    typer.GetObject().SetActive(true);
    // This skips from within the start event, before typing has got going. If the typer carried on
    // after the event, it would cut the text down to its first letters again.
    const auto onStartSkip = typer.OnTypingStart.Subscribe([&] { typer.SkipTyping(); });
    typer.StartTyping();
    Pass(0.5);
    EXPECT_EQ(label.GetShownCharacters(), Label::All) << "a text that is skipped as it begins is shown whole";
}

TEST_F(WidgetsTest, KeepsOneSelected) {
    Show(R"({ "name": "A", "components": [ { "type": "Tab", "first": true } ] },
            { "name": "B", "components": [ { "type": "Tab" } ] },
            { "name": "Tabs", "components": [ { "type": "SelectablesHandler", "_selectables": ["#A", "#B"] } ] })");
    Tab &a = Find<Tab>("A"), &b = Find<Tab>("B");
    // The handler takes A as its first choice from IsSelected. The mark is set by hand here, so
    // that its removal by B can be seen.
    a.isOn = true;
    b.Select();
    EXPECT_FALSE(a.isOn);
    EXPECT_TRUE(b.isOn);
    a.Select();
    EXPECT_FALSE(b.isOn);
    // Choosing the selected tab again switches it off and leaves none selected.
    a.Select();
    EXPECT_FALSE(a.isOn);

    b.Select();
    SceneObject& tabs = Find<SelectablesHandler>("Tabs").GetObject();
    // Hiding and showing the group must not make it forget B, or A would be switched on beside it.
    tabs.SetActive(false);
    tabs.SetActive(true);
    a.Select();
    EXPECT_FALSE(b.isOn) << "a group that was hidden still knows what was chosen";
}

TEST_F(WidgetsTest, ComesToRestOnPages) {
    // Five pages of 400 fill the 2000 units, so page n rests at n / 4 of the way: page 2 at 0.5,
    // page 3 at 0.75.
    Show(R"({ "name": "Pages", "size": [400, 400],
              "components": [ { "type": "Image" }, { "type": "ScrollView", "content": "#Pages/Content",
                                "horizontal": true, "vertical": false },
                              { "type": "scroll_snap", "sr": "#Pages", "start_index": 2 } ],
              "children": [ { "name": "Content", "anchors": "fill left", "pivot": [0, 0.5], "size": [2000, 0],
                              "children": [ {}, {}, {}, {}, {} ] } ] },
            { "name": "Back", "components": [ { "type": "Interactable" },
                { "type": "EventInvokeButtonHandler", "_events": ["#Pages:scroll_snap.back"] } ] })");
    auto& view = Find<ScrollView>("Pages");
    auto& snap = Find<scroll_snap>("Pages");
    int target = -1;
    const auto onTarget = snap.OnTargetChanged.Subscribe([&](int page) { target = page; });
    Pass(0.5);
    EXPECT_NEAR(view.GetNormalizedPosition().x, 0.5f, 1e-3);

    // 1600 units lie beside the window: a flick by 80 of them is a twentieth of the way.
    const glm::vec2 center(270, 480);
    // The time is how long the finger rests before it moves. The first 10 of the 50 pixels only
    // begin the drag; the other 40 move the pages by 80 units.
    auto flick = [&](double seconds) {
        Touch(center);
        Pass(seconds);
        Touch(center - glm::vec2(10, 0));  // from here on the pages follow
        Touch(center - glm::vec2(50, 0));
        Touch(center - glm::vec2(50, 0), false);
    };
    flick(0.6);
    EXPECT_EQ(target, -1);  // held too long
    Pass(1);
    EXPECT_NEAR(view.GetNormalizedPosition().x, 0.5f, 1e-3);
    // 80 units are far less than half a page, so the nearest page would still be 2. Only the speed
    // of the flick carries it on to 3.
    flick(0.1);
    EXPECT_EQ(target, 3);
    Pass(2);
    EXPECT_NEAR(view.GetNormalizedPosition().x, 0.75f, 1e-3);
    // The first call leads from page 3 to page 4, the last one, and the second call stays there.
    snap.next();
    snap.next();
    EXPECT_EQ(target, 4);
    // The button finds the method by the name written in the JSON, so this also checks that back
    // can be called that way.
    Find<Interactable>("Back").PointerClick({});
    EXPECT_EQ(target, 3);
}

TEST_F(WidgetsTest, BringsAChildIntoView) {
    Show(R"({ "name": "View", "size": [400, 1000], "components": [
                { "type": "ScrollView", "content": "#View/Content" }, { "type": "AutoScroller", "scroll": "#View" } ],
              "children": [ { "name": "Content", "anchors": "fill width", "pivot": [0.5, 1], "size": [0, 3000],
                "components": [ { "type": "VerticalGroup" } ],
                "children": [ { "size": [9, 500] }, { "size": [9, 500] }, { "name": "Last", "size": [9, 500] } ] } ] })");
    // There are only three children. An index past the end is held to the last one.
    Find<AutoScroller>("View").CenterChildIndex(7);
    const glm::vec3 place = Find<RectTransform>("Last").GetPosition();
    EXPECT_NEAR(Find<RectTransform>("View").ToLocal(place).y, -350, 0.01);
}

TEST_F(WidgetsTest, GrowsWithItsText) {
    Show(R"({ "name": "Text", "components": [ { "type": "Label", "wraps": false },
                { "type": "ClampedGrowingTextController", "_text": "#Text", "_rect": "#Text", "_maxWidth": 200 } ] })");
    auto& label = Find<Label>("Text");
    auto& controller = Find<ClampedGrowingTextController>("Text");
    // A new text changes nothing by itself; Refresh has to follow. A short text keeps its font
    // size and the rect takes the text's own width.
    label.SetText("Wall");
    controller.Refresh();
    EXPECT_EQ(label.GetRect().GetSize().x, label.GetPreferredSize().x);
    EXPECT_EQ(label.GetShownFontSize(), 40);
    label.SetText("The wall of a great builder");
    controller.Refresh();
    // The longer text would need more than the authored 200, so the width stops there and the font
    // shrinks instead.
    EXPECT_EQ(label.GetRect().GetSize().x, 200);
    EXPECT_LT(label.GetShownFontSize(), 30);
}

TEST_F(WidgetsTest, KeepsTheCloseButtonBelowThePopup) {
    Show(R"({ "name": "Screen", "anchors": "fill", "size": [0, 0],
              "components": [ { "type": "CloseButtonPositionController", "_popupRect": "#Screen/Popup",
                                "_closeButton": "#Screen/Close" } ],
              "children": [ { "name": "Popup", "size": [900, 1000] },
                            { "name": "Close", "anchors": "bottom", "size": [100, 100], "anchoredPosition": [0, 300] } ] })");
    auto& close = Find<RectTransform>("Close");
    Pass(0.1);
    // The popup leaves (1920 - 1000) / 2 = 460 units below it. That is room enough, so the button
    // stays at its authored height and isn't pulled up to the popup.
    EXPECT_EQ(close.GetAnchoredPosition().y, 300);
    auto& popup = Find<RectTransform>("Popup");
    popup.SetSizeDelta({900, 1600});  // leaves 160 units below it
    // The new size of the screen makes the controller place the button again without a call. Its
    // proportions stay the same, and so do the units of the layout.
    application->screen.size = {720, 1280};
    Pass(0.1);
    // Below the popup come a gap of 20 and half of the button's height of 100, which puts its
    // middle at 90.
    EXPECT_NEAR(close.GetAnchoredPosition().y, 160 - 20 - 50, 0.01);
    popup.SetSizeDelta({900, 1800});
    Find<CloseButtonPositionController>("Screen").Refresh();
    // Only 60 units are left now, and 60 - 20 - 50 would push the button off the screen. It stops
    // at half its height plus 10 above the lower edge.
    EXPECT_NEAR(close.GetAnchoredPosition().y, 50 + 10, 0.01);
}

TEST_F(WidgetsTest, ARewardIsClosedByAButtonThatThenDoesNothingElse) {
    // All parts of the panel point to the same object, so the one button, label and image show
    // everything it does.
    Show(R"({ "name": "Prize", "components": [ { "type": "Image" }, { "type": "PushButton" }, { "type": "Label" },
                { "type": "RewardPanel", "_screen": "#Prize", "_rank": "#Prize", "_reward": "#Prize",
                  "_background": "#Prize", "_ok": "#Prize", "_loseColor": "#FF0000" } ] })");
    auto& button = Find<PushButton>("Prize");
    int others = 0;
    // This listener is there before the panel is shown and still isn't called: the push only
    // closes the panel.
    const Subscription other = button.OnPushed.Subscribe([&] { ++others; });
    Find<RewardPanel>("Prize").Show(3, 0);
    EXPECT_EQ(Find<Label>("Prize").GetText(), "+0");
    EXPECT_EQ(Find<Image>("Prize").GetColor(), Color(1, 0, 0));
    button.Push();
    EXPECT_FALSE(button.GetObject().IsActive());
    EXPECT_EQ(others, 0);
}

TEST_F(WidgetsTest, ShinesAndPulses) {
    Show(R"({ "name": "Shine", "components": [
                { "type": "FlashAnimation", "_startX": -100, "_endX": 100, "_duration": 0.5, "_loopDelay": 1,
                  "_flash": "#Shine/Flash", "_playOnce": true } ], "children": [ { "name": "Flash" } ] },
            { "name": "Pulse", "components": [ { "type": "PulseWithShowAnimation", "_playOnEnamle": true } ] })");
    auto& flash = Find<RectTransform>("Flash");
    auto scale = [&] { return Find<RectTransform>("Pulse").GetLocalScale().x; };
    // The pulse begins by growing in from a small scale, so right after the start it is still
    // below half.
    EXPECT_LT(scale(), 0.5f);
    // The flash takes 0.5 seconds to cross, so by now it rests at its end. After the delay of 1 it
    // returns to the start and, as it plays once, stays there.
    Pass(0.6);
    EXPECT_EQ(flash.GetAnchoredPosition().x, 100);
    Pass(1);
    EXPECT_EQ(flash.GetAnchoredPosition().x, -100);
    float least = 9, most = 0;
    // 80 frames are about 1.3 seconds, enough to meet both the smallest and the largest scale. The
    // growing in is over by then and can't spoil the minimum.
    for (int i = 0; i < 80; ++i) {
        Pass(1 / 60.);
        least = std::min(least, scale());
        most = std::max(most, scale());
    }
    EXPECT_NEAR(least, 0.9f, 0.01);
    EXPECT_NEAR(most, 1.1f, 0.01);
    // Stopping in mid-pulse must not leave the object at an odd scale.
    Find<PulseWithShowAnimation>("Pulse").Stop();
    EXPECT_EQ(scale(), 1);

    auto& shine = Find<FlashAnimation>("Shine");
    // Playing once doesn't forbid another call. Hiding the object in the middle of the run puts
    // the flash back to its start.
    shine.Play();
    Pass(0.3);
    EXPECT_GT(flash.GetAnchoredPosition().x, -100);
    shine.GetObject().SetActive(false);
    EXPECT_EQ(flash.GetAnchoredPosition().x, -100);
}

TEST(NumbersFormat, ShortensWithoutRoundingUp) {
    // Digits are cut off, not rounded: 1999 is 1.9K and not 2.0K, so a player never reads more
    // than he has. Negative numbers are shortened by their size and keep the sign.
    const std::pair<double, const char*> cases[] = {{999, "999"},     {1000, "1.0K"}, {1999, "1.9K"}, {2500000, "2.5M"},
                                                    {-1500, "-1.5K"}, {1e15, "1.0Q"}, {4100, "4.1K"}, {0, "0"}};
    for (const auto& [value, text] : cases) EXPECT_EQ(NumbersFormat::Format(value), text);
    // In floating point 0.29 * 100 is slightly less than 29, so cutting it off directly would give
    // 0.28.
    EXPECT_EQ(NumbersFormat::TruncateToDecimals(0.29, 2), 0.29);
    // Cuts toward zero; rounding down would give -8.
    EXPECT_EQ(NumbersFormat::TruncateToDecimals(-7.9, 0), -7);
}

}  // namespace
}  // namespace game
