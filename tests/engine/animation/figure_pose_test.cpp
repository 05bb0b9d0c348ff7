#include "engine/animation/figure_pose.h"

#include <gtest/gtest.h>

#include "engine/space/shapes.h"

namespace engine {
namespace {

using enum FigureBone;

// A figure of 1.8 m.
PerBone<vec3> Joints() {
    PerBone<vec3> joints;
    joints[Hips] = {0, 0.93f, 0};
    joints[Spine] = {0, 0.12f, 0};
    joints[Chest] = {0, 0.15f, 0};
    joints[Neck] = {0, 0.22f, 0};
    joints[Head] = {0, 0.08f, 0.01f};
    for (const float side : {-1.f, 1.f}) {
        const int arm = int(side < 0 ? LeftUpperArm : RightUpperArm),
                  leg = int(side < 0 ? LeftUpperLeg : RightUpperLeg);
        joints[FigureBone(arm)] = {side * 0.185f, 0.16f, 0};
        joints[FigureBone(arm + 1)] = {0, -0.27f, 0};
        joints[FigureBone(arm + 2)] = {0, -0.24f, 0};
        joints[FigureBone(leg)] = {side * 0.1f, -0.03f, 0};
        joints[FigureBone(leg + 1)] = {0, -0.4f, 0};
        joints[FigureBone(leg + 2)] = {0, -0.4f, 0};
    }
    return joints;
}
PerBone<vec3> PlacesIn(const Posture& posture) {
    PerBone<vec3> places;
    const PerBone<mat4> matrices = PlaceBones(Joints(), PoseFigure(Joints(), posture));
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
    const PerBone<vec3> joints = Joints();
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

}  // namespace
}  // namespace engine
