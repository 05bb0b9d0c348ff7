#include "engine/animation/figure_pose.h"

#include <gtest/gtest.h>

#include "engine/animation/animator.h"
#include "engine/animation/figure_animation.h"
#include "engine/application.h"
#include "tests/engine/animation/test_figure.h"

namespace engine {
namespace {

using enum FigureBone;

PerBone<vec3> PlacesIn(const Posture& posture) {
    PerBone<vec3> places;
    const PerBone<mat4> matrices = PlaceBones(TestJoints(), PoseFigure(TestJoints(), posture));
    for (int i = 0; i < FigureBones; ++i) places[i] = vec3(matrices[i][3]);
    return places;
}

TEST(FigurePose, HidesLowAndAimsAhead) {
    const PerBone<vec3> standing = PlacesIn({}), hidden = PlacesIn({.crouch = 1});
    EXPECT_NEAR(standing[Head].y, 1.5f, 0.02f);
    EXPECT_LT(hidden[Head].y, 1.0f);
    EXPECT_GT(PlacesIn({.lean = 1})[Head].x, 0.25f);
    EXPECT_LT(PlacesIn({.lean = -1})[Head].x, -0.25f);
    const PerBone<vec3> aiming = PlacesIn({.aim = 1});
    for (const FigureBone hand : {LeftHand, RightHand}) {
        EXPECT_GT(aiming[hand].z, 0.15f);
        EXPECT_NEAR(aiming[hand].y, aiming[Head].y, 0.15f);
    }
}

TEST(FigurePose, StaysWholeOnTheGroundAndSmoothInEveryPosture) {
    const PerBone<vec3> joints = TestJoints();
    const auto check = [&](const Posture& posture) {
        const PerBone<vec3> places = PlacesIn(posture);
        for (int bone = 1; bone < FigureBones; ++bone)
            EXPECT_NEAR(glm::distance(places[bone], places[GetParent(FigureBone(bone))]), glm::length(joints[bone]),
                        1e-3f);
        const float lowest = std::min(places[LeftFoot].y, places[RightFoot].y);
        EXPECT_GT(lowest, 0.05f);
        EXPECT_LT(lowest, 0.25f);
        Posture next = posture;
        next.phase += 0.01f, next.crouch += 0.01f, next.lean += 0.01f;
        const PerBone<vec3> moved = PlacesIn(next);
        for (int bone = 0; bone < FigureBones; ++bone)
            EXPECT_LT(glm::distance(places[bone], moved[bone]), 0.08f) << bone;
    };
    for (const float crouch : {0.f, 0.4f, 0.99f})
        for (const float lean : {-1.f, 0.f, 0.6f})
            for (const float aim : {0.f, 0.5f, 1.f})
                for (const float stride : {0.f, 0.5f, 1.f})
                    for (float phase = 0; phase < 1; phase += 0.1f) check({crouch, lean, aim, stride, phase});
}

TEST(FigureAnimation, FollowsItsParameters) {
    Application application{{}};
    SceneObject& figure = SceneObject::Create("Figure");
    const SceneObject& hips = MakeTestSkeleton(figure);
    const auto standing = std::make_unique<FigureAnimation>();
    standing->SetSkeleton(figure);
    standing->crouch = {.by = "Y", .scale = -1};
    AnimatorController controller;
    Fill(controller, *standing);
    Animator& animator = figure.AddComponent<Animator>();
    animator.SetController(&controller);
    application.Frame();
    EXPECT_NEAR(hips.GetTransform().GetPosition().y, 0.93f, 0.02f);
    animator.SetFloat("Y", -1);
    application.Frame();
    EXPECT_LT(hips.GetTransform().GetPosition().y, 0.6f);
    EXPECT_LT(figure.FindBelow("Head")->GetTransform().GetPosition().y, 1);
}

}  // namespace
}  // namespace engine
