/*
 * Checks the camera's conversions between world, viewport and screen, its view test and the choice
 * of the main camera, once in perspective and once orthographic. The fixture puts the camera off
 * the origin and turns it about three axes, so mixed-up axes or a forgotten offset would show.
 * Expected pixels rest on a screen of 540 by 960 whose y grows upwards.
 */
#include "engine/render/camera.h"

#include <gtest/gtest.h>

#include "engine/application.h"
#include "engine/render/graphics.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/scenes.h"
#include "engine/space/rotation.h"

namespace engine {
namespace {

struct CameraTest : testing::TestWithParam<bool> {
    CameraTest() {
        camera.orthographic = GetParam();
        camera.GetTransform().SetPositionAndRotation({1, 2, 3}, Euler(10, 120, 5));
    }
    Application application{{}};
    Camera& camera = SceneObject::Create("Main Camera").AddComponent<Camera>();
};
INSTANTIATE_TEST_SUITE_P(Camera, CameraTest, testing::Bool(),
                         [](const auto& info) { return info.param ? "Orthographic" : "Perspective"; });

TEST_P(CameraTest, FindsTheWayBackFromTheScreen) {
    // The viewport runs from 0 to 1 while z stays a distance, hence the 1: pixel 100 of 540
    // becomes 0.185.
    const vec3 point = camera.ViewportToWorld(vec3(100, 800, 20) / vec3(camera.GetSize(), 1));
    const vec3 screen = camera.WorldToScreen(point);
    EXPECT_NEAR(screen.x, 100, 0.05f);
    EXPECT_NEAR(screen.y, 800, 0.05f);
    EXPECT_NEAR(screen.z, 20, 0.001f);
    const Ray ray = camera.ScreenToRay({100, 800});
    // With a unit direction, the cross product's length is the point's distance from the ray's
    // line; the dot product then rules out a point behind the origin.
    EXPECT_LT(glm::length(glm::cross(point - ray.origin, ray.direction)), 0.001f);
    EXPECT_GT(glm::dot(point - ray.origin, ray.direction), 0);
}

TEST_P(CameraTest, LooksAlongItsObject) {
    const Transform& place = camera.GetTransform();
    const vec3 middle = camera.WorldToScreen(place.GetPosition() + place.GetForward() * 10.f);
    EXPECT_NEAR(middle.x, 270, 0.01f);
    EXPECT_NEAR(middle.y, 480, 0.01f);
    const vec3 upperRight = place.GetPosition() + place.GetForward() * 10.f + place.GetRight() + place.GetUp();
    EXPECT_GT(camera.WorldToScreen(upperRight).x, 271);
    EXPECT_GT(camera.WorldToScreen(upperRight).y, 481);
    EXPECT_LT(camera.WorldToScreen(place.GetPosition() - place.GetForward()).z, 0);

    EXPECT_TRUE(camera.Sees(Bounds::Around(upperRight, vec3(1))));
    EXPECT_FALSE(camera.Sees(Bounds::Around(place.GetPosition() - place.GetForward() * 10.f, vec3(1))));
}

TEST_P(CameraTest, MainIsTheFirstOnTheScreen) {
    Camera& overlay = SceneObject::Create("UI Camera").AddComponent<Camera>();
    Camera& preview = SceneObject::Create("Preview").AddComponent<Camera>();
    RenderTexture texture(8, 8);
    // Even with a depth as low as -5, a camera that draws into a texture is passed over.
    preview.target = &texture;
    preview.depth = -5;
    overlay.depth = 1;
    EXPECT_EQ(Camera::GetMain(), &camera);
    camera.GetObject().SetActive(false);
    EXPECT_EQ(Camera::GetMain(), &overlay);
}

}  // namespace
}  // namespace engine
