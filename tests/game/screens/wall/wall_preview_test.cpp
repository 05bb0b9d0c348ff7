// The picture of the wall: how it fits the device, follows the fingers, and when it is drawn.
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/ui/controls.h"
#include "game/screens/wall/preview/wall_camera_controller.h"
#include "game/walls/blocks/block_wall.h"
#include "tests/game/screens/wall/wall_screen_test.h"

namespace game {
namespace {

// Opens the wall before each test and plays fingers on it frame by frame. Positions are screen
// pixels counted from the bottom, as PixelsOf returns them.
struct WallPreviewTest : WallScreenTest {
    WallPreviewTest() { OpenWall(); }

    // Looked up anew on each call, so it stays right after the wall is reopened. It needs an open
    // wall, since nothing here checks for null.
    static WallCameraController& camera() {
        return *view().PreviewRect()->GetObject().GetComponent<WallCameraController>();
    }
    // One sample and one frame, so the number of calls sets how long a gesture lasts and how fast
    // it is.
    void Touch(vec2 pixel, int finger = 0, bool isTouching = true) {
        application->input->Feed(FingerSample{.finger = finger, .touching = isTouching, .position = pixel});
        application->Frame();
    }
    void Lift(vec2 pixel, int finger = 0) { Touch(pixel, finger, false); }
    // The finger stays down at the end.
    void Slide(vec2 from, vec2 to, int frames) {
        // Both ends are included: 4 frames give 5 touches, at 0, 0.25, 0.5, 0.75 and 1 of the way.
        // The count must be above zero, as it is the divisor.
        for (int frame = 0; frame <= frames; ++frame) Touch(glm::mix(from, to, float(frame) / float(frames)));
    }
    // The inner rectangle is shrunk by a hundredth on each side, so that rounding doesn't fail
    // edges that coincide.
    static bool Encloses(const Rect& outer, const Rect& inner) {
        return outer.Contains(inner.min + 0.01f) && outer.Contains(inner.max - 0.01f);
    }
    // Joins the meshes of all blocks in the order of their renderers. Two results can be compared
    // index by index only while that order and the vertex counts stay the same.
    static std::vector<vec3> WallVertices() {
        std::vector<vec3> vertices;
        for (const auto* renderer : preview().Wall()->GetObject().GetComponentsInChildren<MeshRenderer>())
            std::ranges::copy(renderer->GetMesh()->GetData().positions, std::back_inserter(vertices));
        return vertices;
    }
};

// ---- devices

struct Phone {
    const char* name;
    glm::ivec2 size;
    vec4 insets;  // left, bottom, right, top
};

// The base constructor has already opened the wall when the device's screen is set, so these tests
// also cover a wall that must adapt to a new size while open.
struct WallFitTest : WallPreviewTest, testing::WithParamInterface<Phone> {
    WallFitTest() {
        const Phone& phone = GetParam();
        application->screen = {.size = phone.size, .safeMin = safe.min, .safeMax = safe.max};
        Pass(1);
    }
    // The first two insets are the lower left corner, the last two are taken off the size. Notch
    // gives (12, 30) to (528, 1104), since 540 - 12 = 528 and 1170 - 66 = 1104.
    const Rect safe{vec2(GetParam().insets), vec2(GetParam().size) - vec2(GetParam().insets.z, GetParam().insets.w)};
};

TEST_P(WallFitTest, AllButtonsLieInTheSafeArea) {
    for (const bool isWhole : {false, true}) {
        if (isWhole) wall().CheatSetAll(1);
        const Rect picture = PixelsOf("WallPreview");
        EXPECT_TRUE(Encloses(safe, picture));
        EXPECT_NEAR(picture.GetWidth(), safe.GetWidth(), 0.1f);
        EXPECT_GT(picture.min.y, PixelsOf("ButtonsPanel").max.y);
        EXPECT_LT(picture.max.y, PixelsOf("Top/Cups").min.y);
        const auto buttons = Find("WallPreview")->GetComponentsInChildren<PushButton>();
        // Twelve slots are shown for the starter wall and twenty for the whole one. The picture
        // holds two more buttons besides them.
        EXPECT_EQ(buttons.size(), (isWhole ? 20 : 12) + 2);
        for (const PushButton* button : buttons)
            EXPECT_TRUE(Encloses(picture, PixelsOf(button->GetObject().GetName()))) << button->GetObject().GetName();
    }
    wall().StartUpgrade(2, 0);
    Play("tap WallSlot_2_0\n wait 0.6");
    for (const char* name : {"Window/Close", "Window/Video", "Window/Instant"})
        EXPECT_TRUE(Encloses(safe, PixelsOf(name))) << name;
}

TEST_P(WallFitTest, EachEndOfTheWallCanBeReachedAndNoMore) {
    const vec2 middle = PixelsOf("WallPreview").GetCenter();
    // At zoom 3 there is more wall to reach than at the fitted view, so the swipes have somewhere
    // to go.
    preview().SetView(3, vec2(0));
    for (const int axis : {0, 1})
        for (const float way : {-1.f, 1.f}) {
            vec2 swipe(0);
            swipe[axis] = way * safe.GetWidth() * 0.4f;
            // Each swipe crosses 0.8 of the safe width, from -0.4 to +0.4 around the middle. Four
            // in a row are meant to push against the limit, not just come near it.
            for (int i = 0; i < 4; ++i) {
                Slide(middle - swipe, middle + swipe, 4);
                Lift(middle + swipe);
            }
            // The view may still be past its limit when the finger lifts, so the spring gets time
            // to end before anything is measured.
            Pass(0.5);
            EXPECT_EQ(camera().Overscroll(), vec2(0));
            const Rect wall = *view().TryGetWallViewportRect();
            // Viewport coordinates run from 0 to 1, and a swipe to the right or up brings in the
            // low end. An end at 0.05 gives a margin of 0.05, while -0.05 would mean that it is
            // still out of view.
            const float margin = way > 0 ? wall.min[axis] : 1 - wall.max[axis];
            EXPECT_GE(margin, 0) << axis << " " << way;
            // A wall that is smaller than the picture on this axis may leave a wider margin, so
            // the upper bound holds only for a larger one.
            if (wall.GetSize()[axis] > 1) EXPECT_LT(margin, 0.1f) << axis << " " << way;
        }
}

INSTANTIATE_TEST_SUITE_P(Phones, WallFitTest,
                         testing::Values(Phone{"Long", {360, 800}, {}}, Phone{"Usual", {540, 960}, {}},
                                         Phone{"Tablet", {768, 1024}, {}},
                                         Phone{"Notch", {540, 1170}, {12, 30, 12, 66}}),
                         [](const auto& test) { return test.param.name; });

// ---- drawing

TEST_F(WallPreviewTest, IsDrawnOnlyWhenSomethingChanged) {
    // Counts for 1.5 seconds after the change too, so drawings that come late or go on without
    // need are caught.
    const auto drawings = [&](const std::function<void()>& change) {
        const int before = preview().RenderCount();
        change();
        Pass(1.5);
        return preview().RenderCount() - before;
    };
    EXPECT_FALSE(preview().GetCamera().IsEnabled());
    EXPECT_EQ(drawings([] {}), 0);
    EXPECT_EQ(drawings([&] { Play("tap WallSlot_1_0\n wait 0.5\n tap Window/Close"); }), 0);
    // The view is already zoomed out fully, so this step changes nothing and must not draw. The
    // step inwards after it does.
    EXPECT_EQ(drawings([&] { Play("wheel 270 500 -1"); }), 0);
    EXPECT_EQ(drawings([&] { Play("wheel 270 500 1"); }), 1);
    EXPECT_EQ(drawings([&] { wall().StartUpgrade(2, 0); }), 1);
    EXPECT_EQ(drawings([] {}), 0) << "A running timer changes nothing in the picture.";
    EXPECT_GT(drawings([&] { Play("drag 200 500 400 500 0.2"); }), 10);
    EXPECT_EQ(drawings([] {}), 0);
}

TEST_F(WallPreviewTest, SlotsLieWhereTheCameraSeesThem) {
    preview().SetView(2.2f, {0.7f, -0.3f});
    // Corner 7 is the one with the largest x, y and z. The rig's origin is added because the
    // slot's rectangle is relative to the rig, while the camera projects world positions.
    const vec3 corner(WallPreview::PreviewSlotRect(5, 1).max, WallPreview::PreviewDepth() / 2);
    const vec3 seen = preview().GetCamera().WorldToViewport(WallPreview::RigOrigin + corner);
    EXPECT_LT(glm::distance(preview().SlotViewportCorner(5, 1, 7), seen), 1e-3f);
}

TEST_F(WallPreviewTest, KeepsTheViewUnlessMoreColumnsAreShown) {
    preview().SetView(2, vec2(0));
    // Rebuild gets a clone, so the manager's own wall stays as it was.
    WallBuildState state = wall().State().Clone();
    state.Set(1, 0, 1);
    preview().Rebuild(state);
    EXPECT_EQ(preview().Zoom(), 2);
    // A block in column 0 brings further columns into the picture, up to 7, so the old view no
    // longer fits and the zoom returns to 1. The block in column 1 before it changed no columns
    // and kept zoom 2.
    state.Set(0, 0, 1);
    preview().Rebuild(state);
    EXPECT_EQ(preview().Zoom(), 1);
    EXPECT_TRUE(WallPreview::IsShown(7));
}

TEST_F(WallPreviewTest, OnlyTheClaimedBlockSettles) {
    const std::vector<vec3> built = WallVertices();
    // The squashed block may bulge a little out of its slot, so vertices within 0.15 of it are
    // left out of the comparison.
    const Rect slot = WallPreview::PreviewSlotRect(2, 1), around{slot.min - 0.15f, slot.max + 0.15f};
    preview().SettleClaim(2, 1);
    application->Frame();
    const std::vector<vec3> squashed = WallVertices();
    EXPECT_NE(squashed, built);
    for (size_t i = 0; i < built.size(); ++i)
        if (!around.Contains(built[i])) ASSERT_EQ(squashed[i], built[i]);
    // The settling must end on exactly the built mesh, hence the comparison without a tolerance.
    Pass(0.3);
    EXPECT_EQ(WallVertices(), built);
}

// ---- gestures

TEST_F(WallPreviewTest, AFingerThatRollsTapsAndOneThatDragsDoesNot) {
    const vec2 slot = PixelsOf("WallSlot_2_0").GetCenter(), threshold(WallCameraController::TapThreshold(), 0);
    // The drag comes first because the tap opens the popup, which would cover the slot for a
    // second gesture.
    for (const float share : {1.1f, 0.9f}) {
        Slide(slot, slot + threshold * share, 3);
        Lift(slot + threshold * share);
        EXPECT_EQ(ui().ContainsUiElement<WallPopupView>(), share < 1);
        Pass(0.5);
    }
}

TEST_F(WallPreviewTest, ResistsBeyondItsLimitsAndSpringsBack) {
    const float before = PixelsOf("WallSlot_2_0").GetCenter().x;
    Slide({100, 400}, {400, 400}, 10);
    const float moved = PixelsOf("WallSlot_2_0").GetCenter().x - before;
    EXPECT_GT(moved, 100);
    // At the fitted zoom there is nowhere to pan, so the picture follows the finger's 300 pixels
    // only in part, below the share set by the resistance.
    EXPECT_LT(moved, 300 * WallCameraController::RubberResistance);
    Lift({400, 400});
    // A tenth of a second leaves the view midway on its way back. The next finger then moves
    // upwards only, so a change of x could come only from a jump.
    Pass(0.1);
    const vec2 caught = preview().Pan();
    Slide({400, 400}, {400, 411}, 1);
    EXPECT_NEAR(preview().Pan().x, caught.x, 0.1f) << "A finger that catches the view doesn't make it jump.";
    Lift({400, 411});
    Pass(0.32);
    EXPECT_EQ(preview().Pan(), vec2(0));
}

TEST_F(WallPreviewTest, ZoomsAroundThePointerAndWithinItsRange) {
    const vec2 slot = PixelsOf("WallSlot_4_1").GetCenter();
    // The script counts y from the top and PixelsOf from the bottom: on a screen 960 high, a slot
    // at 400 is at 560 for the script.
    const float fromTop = float(application->screen.size.y) - slot.y;
    Play(Format("wheel {0} {1} 1", slot.x, fromTop));
    EXPECT_NEAR(preview().Zoom(), 1.1618f, 1e-3f);
    EXPECT_NEAR(PixelsOf("WallSlot_4_1").GetCenter().x, slot.x, 1);
    // Far more steps than the range has, so the zoom must stop at 1.
    Play("wheel 270 500 -120");
    EXPECT_NEAR(preview().Zoom(), 1, 1e-3f);

    // Fingers that part from 60 to 120 pixels double the zoom, from 1 to 2.
    Play(Format("pinch {0} {1} 60 120 0.3", slot.x, fromTop));
    EXPECT_NEAR(preview().Zoom(), 2, 0.05f);
    EXPECT_NEAR(PixelsOf("WallSlot_4_1").GetCenter().x, slot.x, 2);
    EXPECT_FALSE(ui().ContainsUiElement<WallPopupView>());
    // From zoom 2, the ratio 400 / 60 asks for about 13. The view may exceed 3 while the fingers
    // are down and must spring back to exactly 3 afterwards.
    Play("pinch 270 500 60 400 0.3");
    EXPECT_GT(preview().Zoom(), 3);
    Pass(0.32);
    EXPECT_EQ(preview().Zoom(), 3);
}

TEST_F(WallPreviewTest, AFlickGlidesButAFingerThatRestedDoesNot) {
    for (const bool rests : {true, false}) {
        preview().SetView(3, vec2(0));
        Slide({270, 400}, {300, 400}, 6);
        // The finger stays down without moving, and the speed of the slide must be forgotten
        // before it lifts.
        if (rests) Pass(0.2);
        Lift({300, 400});
        const vec2 released = preview().Pan();
        Pass(2);
        // 300 pixels a second decay to rest after 60 pixels, of which the first frame has taken 5.
        EXPECT_NEAR(glm::distance(preview().Pan(), released) * camera().PixelsPerUnit(), rests ? 0 : 55, 5);
        EXPECT_EQ(camera().Velocity(), vec2(0));
    }
}

TEST_F(WallPreviewTest, AGlideEndsWhenTheWallGetsMoreColumns) {
    preview().SetView(3, vec2(0));
    for (int i = 0; i < 4; ++i) {
        Slide({100, 400}, {440, 400}, 4);
        Lift({440, 400});
    }
    // Guards the test itself: without a view past its limit at this moment, the rest would prove
    // nothing.
    ASSERT_NE(camera().Overscroll(), vec2(0));
    wall().CheatSetAll(1);
    Pass(0.5);
    EXPECT_EQ(camera().Overscroll(), vec2(0));
    EXPECT_EQ(preview().Zoom(), 1);
}

TEST_F(WallPreviewTest, AnEdgeHintLeadsToASlotOutOfView) {
    Play("expect-not WallEdgeHint_L");
    preview().SetView(3, vec2(0));
    Play("wait 0.3\n expect WallEdgeHint_R");
    const vec2 hint = PixelsOf("WallEdgeHint_L").GetCenter();
    Slide(hint, hint + 2.f, 2);  // A real finger rolls a little.
    Lift(hint + 2.f);
    Pass(1.1);
    // 270 is the middle of a screen 540 wide: the tapped hint has centred the slot.
    EXPECT_NEAR(PixelsOf("WallSlot_1_0").GetCenter().x, 270, 10);
    Play("expect-not WallEdgeHint_L");
}

}  // namespace
}  // namespace game
