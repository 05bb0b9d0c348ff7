/*
 * Plays the tutorial steps that dim the screen and lift buttons out of a row onto an overlay, and
 * checks that the row comes back as it was. A test stages the row together with the step's JSON,
 * begins the lesson, lets frames pass, ends the step and compares the row's description with the
 * one taken before. The input is off from the start of a step until its overlay stands, so the
 * tests also check that it comes back, even when loading is cut short. The last test needs no
 * lesson and checks how a list behaves while the input is off.
 */
#include "game/tutorial/dim_screen_steps.h"

#include "engine/base/format.h"
#include "engine/ui/scroll_view.h"
#include "game/items/items_manager.h"
#include "tests/game/tutorial/lesson_test.h"

namespace game {
namespace {

// Five buttons. The third stretches with the row.
constexpr const char* Row = R"({ "name": "Row", "size": [1000, 200], "anchoredPosition": [0, 600], "children": [
    { "template": "ui/buttons/icon", "name": "A", "anchors": "left", "anchoredPosition": [100, 0] },
    { "template": "ui/buttons/icon", "name": "B", "anchors": "left", "anchoredPosition": [300, 0] },
    { "template": "ui/buttons/icon", "name": "C", "anchors": [0.4, 0, 0.6, 1], "size": [-20, -20], "scale": [0.8, 0.8, 1] },
    { "template": "ui/buttons/icon", "name": "D", "anchors": "right", "anchoredPosition": [-300, 0] },
    { "template": "ui/buttons/icon", "name": "E", "anchors": "right", "anchoredPosition": [-100, 0] } ] })";
const std::string LiftOne = R"({ "type": "DimScreenStep", "_uiElement": "#C", "_from": "#Row", "_withDelay": true,
                                 "_info": "Menu.Home", "_offset": 120, "_autoDeactivate": true })";
const std::string LiftThree = R"({ "type": "DimScreenElementsStep", "_uiElements": ["#A", "#C", "#E"],
                                   "_info": "Menu.Home", "_offset": 120, "_autoDeactivate": true })";

struct DimStepsTest : LessonTest {
    // The order, the anchors and the corners of the row's buttons.
    std::string DescribeRow() {
        // Children are visited in sibling order, so a swapped button or a leftover placeholder
        // changes the text. Positions are rounded to two decimals, which hides the float drift of
        // moving a button to another parent and back.
        std::string text;
        for (const auto& child : Part("Row").GetChildren()) {
            const auto& rect = static_cast<const RectTransform&>(child->GetTransform());
            text += Format("{0} {1} {2:F2} {3:F2}; ", child->GetName(), rect.GetAnchorMin().x,
                           rect.GetWorldCorners()[0].x, rect.GetWorldCorners()[2].y);
        }
        return text;
    }
    static bool TakesInput() { return Ui::Current().takesInput; }
};

TEST_F(DimStepsTest, LiftElementsWhereTheyStandAndPutThemBack) {
    for (const std::string& step : {LiftOne, LiftThree}) {
        Stage(Row, Anchor("One", step));
        const std::string before = DescribeRow();
        const auto corners = Find<RectTransform>("C").GetWorldCorners();
        BeginLesson();
        // No frame has passed since the lesson began, so the step has to turn the input off at
        // once, not when the overlay arrives.
        EXPECT_FALSE(TakesInput());
        Play("wait 0.5\n expect-text Bubble/Text Home\n wait-for Tutor/C\n expect-blocked B");
        EXPECT_TRUE(TakesInput());
        EXPECT_EQ(Overlay()->TextPanel()->GetAnchoredPosition().y, 120);
        // C is the hard case because it is stretched and scaled: 1000 * 0.2 - 20 = 180 wide, then
        // times 0.8 = 144. Under a new parent it could keep its position and still lose its size,
        // which comparing corners reveals.
        for (size_t corner = 0; corner < corners.size(); ++corner)
            EXPECT_LT(glm::distance(Find<RectTransform>("C").GetWorldCorners()[corner], corners[corner]), 0.01f);

        EndStep();
        // There is no frame between EndStep and this check, so the row must be whole again by the
        // time EndStep returns.
        EXPECT_EQ(DescribeRow(), before);
        EXPECT_FALSE(Overlay());
    }
}

// As when a phone unfolds, or a window is tiled.
TEST_F(DimStepsTest, LiftedElementsStayInViewWhenTheScreenChangesItsShape) {
    const glm::vec2 tall(1080, 2400), wide(1840, 2208);
    for (const std::string& step : {LiftOne, LiftThree}) {
        Stage(R"({ "name": "Row", "anchors": "bottom", "size": [1000, 200], "anchoredPosition": [0, 110], "children": [
                     { "template": "ui/buttons/icon", "name": "A", "anchors": "left", "anchoredPosition": [100, 0] },
                     { "template": "ui/buttons/icon", "name": "C" },
                     { "template": "ui/buttons/icon", "name": "E", "anchors": "right", "anchoredPosition": [-100, 0] } ] })",
              Anchor("One", step));
        // The lift happens on the tall screen, and the screen becomes 760 wider and 192 lower
        // while C is already on the overlay. A position kept from the tall screen would no longer
        // fit.
        application->screen.size = tall;
        BeginLesson();
        Play("wait 0.5\n wait-for Tutor/C");
        application->screen.size = wide;
        Play("wait 0.1");
        const glm::vec2 place = Find<RectTransform>("C").LocalToScreen({0, 0});
        // The extra parentheses are needed: the macro would otherwise split its argument at the
        // comma inside the braces.
        EXPECT_TRUE((Rect{glm::vec2(0), wide}.Contains(place))) << place.x << " " << place.y;
        EndStep();
    }
}

TEST_F(DimStepsTest, LeaveNothingBehindWheneverTheirStepEnds) {
    for (const std::string& step : {LiftOne, LiftThree})
        for (int frames = 0; frames < 9; ++frames) {
            // Both loops share one test body, so a failure has to name the step and the number of
            // frames it happened after.
            SCOPED_TRACE(Format("{0} after {1} frames", step, frames));
            Stage(Row, Anchor("One", step));
            // With loads that take three frames, the counts from 0 to 8 end the step before,
            // during and after the loading of what it needs.
            application->content->framesForEachLoad = 3;
            const std::string before = DescribeRow();
            BeginLesson();
            for (int frame = 0; frame < frames; ++frame) application->Frame();
            EndStep();
            EXPECT_TRUE(TakesInput());
            // Gives a load that was still under way time to finish. Its late arrival must not turn
            // the input off again, move a button or bring up the overlay.
            Pass(0.3);
            EXPECT_TRUE(TakesInput());
            EXPECT_EQ(DescribeRow(), before);
            EXPECT_FALSE(Overlay());
        }
}

TEST_F(DimStepsTest, TheNextStepTakesOverAnOverlayThatIsStillLoading) {
    Stage(Row, Anchor("One", LiftOne) + "," + Anchor("Two", LiftThree));
    application->content->framesForEachLoad = 5;
    BeginLesson();
    // Ends "One" in the same frame it began, while its overlay is still loading. A is lifted by
    // the second step alone, so finding it under Tutor shows that "Two" took over.
    EndStep();
    Play("wait 1\n expect Tutor/A\n expect-blocked B");
    EXPECT_TRUE(TakesInput());
}

TEST_F(DimStepsTest, ACardWithoutAHighlightIsLiftedWithItsGridAndAMissingCardLiftsNothing) {
    Add<ItemsManager>();
    // The object is left open on purpose: the two anchors append different last fields and the
    // closing brace.
    const std::string step =
        R"({ "type": "DimScreenFromInventoryStep", "_uiElementParent": "#Row", "_info": "Menu.Home")";
    Stage(Row, Anchor("One", step + R"(, "_uniqueItem": true, "_itemType": { "type": "BootsTypeAttribute" } })") + "," +
                   Anchor("Two", step + R"(, "_autoDeactivate": true })"));
    while (Part("A").GetChildren().size() > 1) Part("A").GetChildren().back()->DestroyNow();
    const std::string before = DescribeRow();
    BeginLesson();
    // No card in the row carries the boots, so the overlay opens with nothing lifted. It still
    // blocks the row, and no placeholder is left in it.
    Play("wait 0.5\n expect Tutor\n expect-blocked A\n expect-count Placeholder 0");
    EndStep();
    // The path goes through Row: the whole grid is lifted and A comes along inside it, instead of
    // being lifted alone.
    Play("wait 0.5\n wait-for Tutor/Row/A");
    EndStep();
    EXPECT_EQ(Part("Row").GetParent(), canvas);
    EXPECT_EQ(DescribeRow(), before);
}

TEST_F(DimStepsTest, ListsFeelNothingWhileTheInputIsOff) {
    Stage(R"({ "template": "ui/list", "size": [1000, 1000],
               "set": { "Content": { "children": [ { "name": "Page", "size": [900, 5000] } ] } } })");
    const auto scrolled = [&] { return Find<ScrollView>("List").GetContent()->GetAnchoredPosition().y; };
    const std::string swipes = "drag 270 600 270 400 0.3\n wheel 270 480 -3\n wait 1";
    Get<InputManager>().SetEnabled(false);
    Play(swipes);
    EXPECT_EQ(scrolled(), 0);
    Get<InputManager>().SetEnabled(true);
    Play(swipes);
    // The same swipes now move the list. Without this half, the zero above could also mean that
    // they missed it.
    EXPECT_GT(scrolled(), 300);
}

}  // namespace
}  // namespace game
