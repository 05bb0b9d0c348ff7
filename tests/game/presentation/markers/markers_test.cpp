/*
 * Checks where markers for targets in the world land on the screen, and how many of them exist.
 * The tests move the camp or spawn units, let a frame pass so that the controller places its
 * markers, then read the markers found in the scenes. Positions are given relative to the camera
 * and compared in pixels of a screen 540 wide.
 */
#include "engine/render/camera.h"
#include "engine/ui/rect_transform.h"
#include "game/presentation/markers/markers_controller.h"
#include "game/services/scene_data/data_manager.h"
#include "tests/game/samples/framework/skirmish.h"

namespace game {
namespace {

struct MarkersTest : EmptyYardTest {
    std::vector<Marker*> GetShown() { return application->scenes->FindComponents<Marker>(); }

    MarkersController& markers = *Get<DataManager>().GetData<MarkersController>("Markers");
    MarkerTarget& camp = *Find("Camp").GetComponent<MarkerTarget>();
};

TEST_F(MarkersTest, AMarkerSitsAtTheBorderOnItsTargetsSideWhereverTheCameraLooks) {
    Transform& camera = Find("Main Camera").GetTransform();
    camera.SetEulerAngles({0, 90, 0});
    camp.SetConsideredStates(VisibilityState::Visible | VisibilityState::Invisible | VisibilityState::BehindCamera);
    // The angle points from the marker to its target: 0 is right, 90 up, 180 left and 270 down. A
    // target behind the camera goes to the border of its own side, so x = -1 gives the left one.
    const struct {
        vec3 fromCamera;
        vec2 pixel;
        float angle;
    } cases[] = {
        {{0, 0, 10}, {270, 480}, 270},     {{30, 0, 10}, {507.6f, 480}, 0},   {{0, 30, 10}, {270, 758.4f}, 90},
        {{0, -30, 10}, {270, 46.4f}, 270}, {{-1, 0, -10}, {32.4f, 480}, 180}, {{1, 0, -10}, {507.6f, 480}, 0},
    };
    for (const auto& [fromCamera, pixel, angle] : cases) {
        camp.GetTransform().SetPosition(camera.ToWorld(fromCamera));
        Pass(0.05);
        ASSERT_EQ(GetShown().size(), 1u);
        const auto& rect = *Cast<RectTransform>(&GetShown().front()->GetTransform());
        EXPECT_LT(glm::distance(rect.LocalToScreen({0, 0}), pixel), 1) << pixel.x << ", " << pixel.y;
        EXPECT_NEAR(ShortestAngle(rect.GetEulerAngles().z, angle), 0, 0.5f);
        // The marker turns, but its icon has to stay upright.
        EXPECT_NEAR(rect.GetObject().Find("Icon")->GetTransform().GetUp().y, 1, 1e-3f);
    }
}

TEST_F(MarkersTest, AMarkerKeepsItsIndentOrHalfItsOwnSizeFromTheBorder) {
    const auto limits = Make<ConstScreenLimits>();
    ASSERT_TRUE(ReadAuthored(R"({ "_leftIndent": 100, "_rightIndent": 5 })", *limits).empty());
    Camera& camera = *Find("Main Camera").GetComponent<Camera>();
    Marker& marker = *GetShown().at(0);
    marker.Initialize(&camera, limits);
    constexpr float HalfWidth = 29;  // pixels
    // On the left the indent of 100 is larger than half the marker and wins. On the right 5 is
    // less than 29, so the marker stops at 540 - 29 = 511.
    for (const auto& [side, pixel] : {std::pair{-30.f, 100.f}, {30.f, 540 - HalfWidth}}) {
        camp.GetTransform().SetPosition(camera.GetTransform().ToWorld({side, 0, 10}));
        Pass(0.05);
        EXPECT_NEAR(Cast<RectTransform>(&marker.GetTransform())->LocalToScreen({0, 0}).x, pixel, 1);
    }
}

TEST_F(MarkersTest, MarkersAreLimitedAndUsedAgain) {
    std::vector<Unit*> enemies;
    for (int i = 0; i < 13; ++i) enemies.push_back(&Spawn("Brawler", {-8, 0, 8 - static_cast<float>(i)}, false));
    // The camp already has a marker, so this is a repeated registration. With 13 enemies there are
    // 14 targets for 12 places.
    markers.Register(camp);
    Pass(0.05);
    EXPECT_EQ(GetShown().size(), 12u);

    for (int i = 0; i < 3; ++i) Health(*enemies[i]).SetValue(0);
    markers.UnRegister(camp);
    markers.UnRegister(camp);
    enemies.back()->GetObject().Destroy();
    Pass(0.05);
    // Three dead, one destroyed and the camp gone leave 13 - 4 = 9 targets. The twelve markers
    // stay in existence for later use.
    EXPECT_EQ(GetShown().size(), 9u);
    EXPECT_EQ(markers.MarkersCount(), 12);
}

}  // namespace
}  // namespace game
