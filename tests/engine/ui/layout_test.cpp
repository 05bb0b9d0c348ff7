/*
 * Checks where elements of the UI end up: by their anchors, on the screen, before a camera and
 * inside layout groups. RectTransforms answer at once when their size or parent changes, so many
 * tests read them without a frame. Groups, fitters, the safe area and the canvas itself are
 * followed by a Frame(), an Update() or a Rebuild() before their results are read. The expected
 * numbers are mostly written as sums, in canvas units or in pixels, of which one is two units on
 * the fixture's screen.
 */
#include "engine/ui/layout.h"

#include "engine/render/camera.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/layout_element.h"
#include "engine/ui/layout_groups.h"
#include "engine/ui/safe_area.h"
#include "engine/ui/ui_tweens.h"
#include "tests/engine/ui/ui_fixture.h"

namespace engine {

using RectTest = UiTest;
using LayoutTest = UiTest;

TEST_F(RectTest, HangsOnItsAnchors) {
    RectTransform& panel = Add("Panel").SetSizeDelta({400, 200}).SetAnchoredPosition({100, 0});
    // The anchors span the panel's lower edge, so the size delta is added to the panel's width but
    // to a height of zero: 400 - 20 by 0 + 50.
    RectTransform& child = Add("Child", &panel).SetAnchors({0, 0}, {1, 0}).SetPivot({0, 0}).SetSizeDelta({-20, 50});
    EXPECT_EQ(child.GetSize(), glm::vec2(380, 50));
    EXPECT_EQ(child.GetLocalPosition(), glm::vec3(-200, -100, 0));  // the panel's pivot is in its middle
    panel.SetSizeDelta({600, 300});
    EXPECT_EQ(child.GetSize(), glm::vec2(580, 50));
    EXPECT_EQ(child.GetLocalPosition(), glm::vec3(-300, -150, 0));

    child.SetSize(Axis::Horizontal, 100);
    // The delta is what the size differs from the span of the anchors: 100 - 600.
    EXPECT_EQ(child.GetSizeDelta(), glm::vec2(-500, 50));
    child.SetOffsets({10, 20}, {-30, 80});
    // The offsets count from the lower left and lower right anchors: 600 - 10 - 30 wide and 80 -
    // 20 high.
    EXPECT_EQ(child.GetSize(), glm::vec2(560, 60));
    EXPECT_EQ(child.GetAnchoredPosition(), glm::vec2(10, 20));
}

TEST_F(RectTest, HasItsSizeAlsoInACopyOfAParentWithoutOne) {
    // A parent of size zero never changes its size in the copy, so the child must get its own
    // without such a change.
    RectTransform& point = Add("Point").SetSizeDelta({0, 0});
    Add("Child", &point).SetSizeDelta({300, 40});
    const SceneObject& copy = SceneObject::Instantiate(point.GetObject(), &canvas->GetObject());
    const auto& child = static_cast<const RectTransform&>(copy.GetChildren()[0]->GetTransform());
    EXPECT_EQ(child.GetSize(), glm::vec2(300, 40));
}

TEST_F(RectTest, KnowsItsCornersOnTheScreen) {
    RectTransform& rect = Add("Rect").SetSizeDelta({200, 100}).SetAnchoredPosition({0, 60});
    const auto corners = rect.GetWorldCorners();  // the world of a canvas without a camera is the screen
    // The middle of the screen is at 270, 480. Sixty units up are 30 pixels, and the rect reaches
    // 50 pixels sideways and 25 up and down from there.
    EXPECT_EQ(corners[0], glm::vec3(220, 485, 0));
    EXPECT_EQ(corners[2], glm::vec3(320, 535, 0));
    EXPECT_EQ(rect.ScreenToLocal({320, 535}), glm::vec2(100, 50));
    EXPECT_EQ(rect.LocalToScreen({100, 50}), glm::vec2(320, 535));
    rect.SetLocalEulerAngles({0, 0, 90});
    // A quarter turn swaps the sides: the rect now covers 245 to 295 across and 460 to 560 up. The
    // second point was inside before the turn.
    EXPECT_TRUE(rect.ContainsScreenPoint({270, 555}));
    EXPECT_FALSE(rect.ContainsScreenPoint({315, 510}));
}

TEST_F(RectTest, KeepsTheAskedPlacementBelowAnotherParent) {
    RectTransform& wide = Add("Wide").SetSizeDelta({800, 100}).SetAnchoredPosition({0, 300});
    RectTransform& stretched = Add("Stretched").Stretch();
    EXPECT_EQ(stretched.GetSize(), glm::vec2(1080, 1920));
    // Keep::Local holds on to anchors and offsets, so the element stretches over its new parent.
    // Without it, as for the icon below, the place in the world is kept.
    stretched.GetObject().SetParent(&wide.GetObject(), Keep::Local);
    EXPECT_EQ(stretched.GetSize(), glm::vec2(800, 100));
    EXPECT_EQ(stretched.GetLocalPosition(), glm::vec3(0));

    RectTransform& icon = Add("Icon").SetAnchor({0, 0}).SetAnchoredPosition({50, 50});
    const glm::vec3 place = icon.GetPosition();
    icon.GetObject().SetParent(&wide.GetObject());
    EXPECT_EQ(icon.GetPosition(), place);
    wide.SetAnchoredPosition({0, 0});
    // Moving the parent by 300 units moves the icon by 150 pixels.
    EXPECT_EQ(icon.GetPosition(), place - glm::vec3(0, 150, 0));
}

TEST_F(RectTest, FitsTheCanvasToTheScreen) {
    struct Case {
        glm::ivec2 pixels;
        glm::vec2 units;
    };
    // The smaller of the two ratios to 1080 by 1920 sets the scale, so the canvas has at least
    // that size. For 540 by 1200 they are 0.5 and 0.625, which gives 1080 by 2400.
    for (const auto& [pixels, units] :
         {Case{{1080, 1920}, {1080, 1920}}, Case{{540, 1200}, {1080, 2400}}, Case{{960, 960}, {1920, 1920}}}) {
        application.screen.size = pixels;
        application.Frame();
        EXPECT_EQ(canvas->GetRect().GetSize(), units);
    }
}

TEST_F(RectTest, KeepsOffTheNotch) {
    RectTransform& rect = Add("Safe").Stretch();
    rect.GetObject().AddComponent<SafeArea>();
    application.screen.safeMin = {0, 20};
    application.screen.safeMax = {540, 900};
    application.Frame();
    EXPECT_EQ(rect.LocalToScreen(rect.GetRect().min), glm::vec2(0, 20));
    EXPECT_EQ(rect.LocalToScreen(rect.GetRect().max), glm::vec2(540, 900));
}

// Two changes of one position don't disturb each other.
TEST_F(RectTest, SlidesAlongBothAxes) {
    RectTransform& rect = Add("Card");
    SlideTo(rect, Axis::Horizontal, 100, 0.1f);
    SlideTo(rect, Axis::Vertical, -50, 0.2f);
    for (int i = 0; i < 20; ++i) application.Frame();
    // The horizontal slide ends first. The vertical one must write its own axis alone, or it would
    // disturb the 100 already reached.
    EXPECT_EQ(rect.GetAnchoredPosition(), glm::vec2(100, -50));
}

TEST_F(RectTest, LiesBeforeItsCamera) {
    SceneObject& eye = SceneObject::Create("UI Camera");
    eye.GetTransform().SetPosition({3, 50, -7});
    auto& camera = eye.AddComponent<Camera>();
    camera.orthographic = true;
    canvas->SetCamera(&camera);
    application.Frame();
    // A hundred units are one unit of the world, and the camera sees just the canvas.
    RectTransform& rect = Add("Rect").SetSizeDelta({200, 100});
    const auto corners = rect.GetWorldCorners();
    EXPECT_NEAR(glm::distance(corners[0], corners[3]), 2, 1e-4);
    // Half of the canvas height of 1920 units, in units of the world.
    EXPECT_NEAR(camera.orthographicSize, 9.6f, 1e-4);
    rect.SetPosition(rect.GetPosition() + glm::vec3(1, 0, 0));
    EXPECT_NEAR(rect.GetAnchoredPosition().x, 100, 1e-2);

    // Both kinds of projection must give the same pixels: the rect is 100 units right of the
    // middle, which is 50 pixels, and 20 by 10 pixels more are 40 by 20 units.
    for (const bool isFlat : {true, false}) {
        camera.orthographic = isFlat;
        application.Frame();
        EXPECT_NEAR(rect.LocalToScreen({0, 0}).x, 270 + 50, 0.01);
        EXPECT_NEAR(rect.ScreenToLocal({270 + 50 + 20, 480 + 10}).x, 40, 0.01);
        EXPECT_NEAR(rect.ScreenToLocal({270 + 50 + 20, 480 + 10}).y, 20, 0.01);
    }
}

TEST_F(LayoutTest, StacksChildrenOnceAFrame) {
    auto& list = Add("List").SetSizeDelta({400, 600});
    auto& group = list.GetObject().AddComponent<VerticalGroup>();
    // The first and third values are the sides, which leave 380 of 400, and the fourth is the gap
    // at the top.
    group.SetPadding({10, 20, 10, 30});
    group.SetSpacing(5);
    group.SetSizesChildren(true, false);
    group.SetFills(true, false);
    auto& first = Add("First", &list).SetSizeDelta({100, 50});
    auto& second = Add("Second", &list).SetSizeDelta({100, 70});
    application.Frame();
    EXPECT_EQ(first.GetSize(), glm::vec2(380, 50));
    // Counted from the list's middle: half its height, less the top padding, less half the child.
    EXPECT_EQ(first.GetLocalPosition(), glm::vec3(0, 300 - 30 - 25, 0));
    EXPECT_EQ(second.GetLocalPosition(), glm::vec3(0, 300 - 30 - 50 - 5 - 35, 0));

    first.GetObject().SetActive(false);
    application.Frame();
    // An inactive child takes neither room nor spacing.
    EXPECT_EQ(second.GetLocalPosition(), glm::vec3(0, 300 - 30 - 35, 0));
    first.GetObject().SetActive(true);
    second.GetObject().SetSiblingIndex(0);
    // Updates the UI alone, which is enough to apply the new order of the children.
    Ui::Current().Update();
    EXPECT_EQ(first.GetLocalPosition(), glm::vec3(0, 300 - 30 - 70 - 5 - 25, 0));
    second.GetObject().DestroyNow();
    Ui::Current().Update();
    EXPECT_EQ(first.GetLocalPosition(), glm::vec3(0, 300 - 30 - 25, 0));
}

TEST_F(LayoutTest, GivesFlexibleChildrenTheRest) {
    auto& line = Add("Line").SetSizeDelta({500, 100});
    line.GetObject().AddComponent<HorizontalGroup>().SetSizesChildren(true, true);
    // The return type is spelled out because a plain lambda would return a copy of the transform.
    auto add = [&](float min, float preferred, float flexible) -> RectTransform& {
        auto& child = Add("Child", &line);
        auto& element = child.GetObject().AddComponent<LayoutElement>();
        element.SetMinSize({min, 10});
        element.SetPreferredSize({preferred, 60});
        element.SetFlexibleSize({flexible, -1});
        return child;
    };
    auto &fixed = add(50, 100, 0), &one = add(0, 0, 1), &three = add(0, 0, 3);
    application.Frame();
    EXPECT_EQ(fixed.GetSize(), glm::vec2(100, 60));
    // The fixed child takes its preferred 100, and the other two share the remaining 400 as 1 to
    // 3.
    EXPECT_EQ(one.GetSize().x, 100);
    EXPECT_EQ(three.GetSize().x, 300);
    line.SetSizeDelta({75, 100});  // between what they need and what they prefer
    application.Frame();
    EXPECT_EQ(fixed.GetSize().x, 75);
    EXPECT_EQ(three.GetSize().x, 0);
}

TEST_F(LayoutTest, GrowsWithItsTexts) {
    auto& bubble = Add("Bubble").SetSizeDelta({300, 10});
    auto& group = bubble.GetObject().AddComponent<VerticalGroup>();
    group.SetSizesChildren(true, true);
    group.SetPadding(glm::vec4(20));
    bubble.GetObject().AddComponent<SizeFitter>().SetFit(SizeFitter::Fit::Free, SizeFitter::Fit::Preferred);
    auto& label = Add("Label", &bubble).GetObject().AddComponent<Label>();
    label.SetText("short");
    application.Frame();
    // Taken from the label, so the expectation holds for whatever font and size it uses.
    const float line = label.GetFont().GetLineHeight() * label.GetFontSize();
    EXPECT_NEAR(bubble.GetSize().y, 40 + line, 0.1);
    label.SetText("a text that needs a second line");
    application.Frame();
    // Between the paddings 260 units are left for the text, in which it takes three lines.
    EXPECT_NEAR(bubble.GetSize().y, 40 + 3 * line, 0.1);
}

TEST_F(LayoutTest, FillsGridsRowByRow) {
    auto& grid = Add("Grid").SetSizeDelta({350, 500});
    auto& group = grid.GetObject().AddComponent<GridGroup>();
    group.SetCellSize({100, 80});
    group.SetSpacing({10, 20});
    std::vector<RectTransform*> cells;
    for (int i = 0; i < 4; ++i) cells.push_back(&Add("Cell", &grid));
    application.Frame();
    // Three cells and two gaps need 320 of the 350 units, a fourth would need 430. So the third
    // cell ends the first row and the fourth begins the next.
    EXPECT_EQ(cells[2]->GetLocalPosition(), glm::vec3(-175 + 220 + 50, 250 - 40, 0));
    EXPECT_EQ(cells[3]->GetLocalPosition(), glm::vec3(-175 + 50, 250 - 140, 0));
    group.SetLimit(GridGroup::Limit::Columns, 2);
    Ui::Current().layout.Rebuild(grid);
    EXPECT_EQ(cells[2]->GetLocalPosition(), glm::vec3(-175 + 50, 250 - 140, 0));
    // Two rows of 80 and the gap of 20 between them.
    EXPECT_EQ(group.GetWantedSize(Axis::Vertical).preferred, 180);
}

}  // namespace engine
