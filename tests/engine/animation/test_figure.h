#pragma once
#include "engine/animation/animator_controller.h"
#include "engine/animation/figure_pose.h"
#include "engine/scene/scene_object.h"

namespace engine {

// Where the bones of a figure of 1.8 m begin.
inline PerBone<vec3> TestJoints() {
    using enum FigureBone;
    PerBone<vec3> joints;
    joints[Hips] = {0, 0.93f, 0};
    joints[Spine] = {0, 0.12f, 0};
    joints[Chest] = {0, 0.15f, 0};
    joints[Neck] = {0, 0.22f, 0};
    joints[Head] = {0, 0.08f, 0.01f};
    const auto addLimb = [&](FigureBone first, const vec3& root, float upper, float lower) {
        joints[first] = root;
        joints[int(first) + 1] = {0, -upper, 0};
        joints[int(first) + 2] = {0, -lower, 0};
    };
    for (const float side : {-1.f, 1.f}) {
        addLimb(side < 0 ? LeftUpperArm : RightUpperArm, {side * 0.175f, 0.165f, 0}, 0.255f, 0.23f);
        addLimb(side < 0 ? LeftUpperLeg : RightUpperLeg, {side * 0.105f, -0.03f, 0}, 0.4f, 0.4f);
    }
    return joints;
}

// Its bones as objects; returns the hips.
inline SceneObject& MakeTestSkeleton(SceneObject& figure) {
    PerBone<SceneObject*> bones;
    for (int i = 0; i < FigureBones; ++i) {
        const int parent = GetParent(FigureBone(i));
        bones[i] = &SceneObject::Create(std::string(GetName(FigureBone(i))), parent < 0 ? &figure : bones[parent]);
        bones[i]->GetTransform().SetLocalPosition(TestJoints()[i]);
    }
    return *bones[0];
}

// Plays one animation and nothing else.
inline void Fill(AnimatorController& controller, Animation& animation) {
    controller.layers.resize(1);
    controller.layers[0].states.resize(1);
    controller.layers[0].states[0].animation = &animation;
}

}  // namespace engine
