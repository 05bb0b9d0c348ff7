#include "engine/animation/figure_pose.h"

#include <numbers>

namespace engine {

namespace {

using enum FigureBone;

struct BoneInfo {
    std::string_view name;
    int parent;
};
constexpr BoneInfo bones[FigureBones] = {
    {"Hips", -1},
    {"Spine", int(Hips)},
    {"Chest", int(Spine)},
    {"Neck", int(Chest)},
    {"Head", int(Neck)},
    {"LeftUpperArm", int(Chest)},
    {"LeftLowerArm", int(LeftUpperArm)},
    {"LeftHand", int(LeftLowerArm)},
    {"RightUpperArm", int(Chest)},
    {"RightLowerArm", int(RightUpperArm)},
    {"RightHand", int(RightLowerArm)},
    {"LeftUpperLeg", int(Hips)},
    {"LeftLowerLeg", int(LeftUpperLeg)},
    {"LeftFoot", int(LeftLowerLeg)},
    {"RightUpperLeg", int(Hips)},
    {"RightLowerLeg", int(RightUpperLeg)},
    {"RightFoot", int(RightLowerLeg)},
};

FigureBone operator+(FigureBone bone, int steps) { return FigureBone(int(bone) + steps); }

// Turns and places bones from the hips outwards, in the figure's space.
class Body {
public:
    Body(const PerBone<vec3>& joints, FigurePose& pose) : _joints(joints), _pose(pose) {}

    vec3 PlaceOf(FigureBone bone) const {
        const int parent = bones[int(bone)].parent;
        return parent < 0 ? _pose.hips : _places[parent] + _turns[parent] * _joints[bone];
    }
    // The rotation is the bone's own in the figure's space.
    void Turn(FigureBone bone, const quat& rotation) {
        const int parent = bones[int(bone)].parent;
        _places[bone] = PlaceOf(bone);
        _turns[bone] = rotation;
        _pose.rotations[bone] = parent < 0 ? rotation : glm::inverse(_turns[parent]) * rotation;
    }
    const quat& TurnOf(FigureBone bone) const { return _turns[bone]; }

    // Bends an arm or a leg so that its end is at the target, or as near as it reaches. `bend` is where the joint in the
    // middle points to, `front` (1 or -1) whether that is the front of the limb.
    void Reach(FigureBone upper, const vec3& target, const vec3& bend, float front, const quat& end) {
        const vec3 way = target - PlaceOf(upper);
        const vec3 direction = Normalize(way);
        const float a = glm::length(_joints[upper + 1]), b = glm::length(_joints[upper + 2]);
        // Near its full length it gives way softly: otherwise the joint in the middle would snap.
        const float slack = 0.06f * (a + b), soft = a + b - slack;
        float distance = std::max(glm::length(way), std::abs(a - b) + 0.01f);
        if (distance > soft) distance = a + b - slack * std::exp((soft - distance) / slack);
        const vec3 side = Normalize(bend - direction * glm::dot(bend, direction));
        const float along = (a * a + distance * distance - b * b) / (2 * distance);
        const vec3 middle = direction * along + side * std::sqrt(std::max(a * a - along * along, 0.f));

        const auto turn = [&](const vec3& down) {
            const vec3 y = -Normalize(down), x = Normalize(glm::cross(y, side * front));
            return glm::quat_cast(glm::mat3(x, y, glm::cross(x, y)));
        };
        Turn(upper, turn(middle));
        Turn(upper + 1, turn(direction * distance - middle));
        Turn(upper + 2, end);
    }

private:
    const PerBone<vec3>& _joints;
    FigurePose& _pose;
    PerBone<vec3> _places;
    PerBone<quat> _turns;
};

}  // namespace

std::string_view GetName(FigureBone bone) { return bones[int(bone)].name; }
int GetParent(FigureBone bone) { return bones[int(bone)].parent; }

FigurePose PoseFigure(const PerBone<vec3>& joints, const Posture& posture) {
    const auto& [crouch, lean, aim, stride, phase] = posture;
    const float low = SmoothStep(crouch);
    const float swing = phase * 2 * std::numbers::pi_v<float>;
    const float heading = lean * 75 * stride;  // of the legs
    const quat course = Euler(0, heading, 0);

    FigurePose pose;
    Body body(joints, pose);

    // The trunk: it bends forward the lower it is and the faster it runs, and leans to a side when it stands.
    pose.hips = joints[Hips];
    pose.hips.x += lean * (1 - stride) * 0.16f;
    pose.hips.y += -0.05f * stride - 0.47f * low * (1 - 0.25f * stride) + 0.035f * stride * std::cos(2 * swing);
    pose.hips.z += -0.10f * low;
    const float bend = glm::mix(2.f + 16 * stride, 44.f, low) - 6 * aim * (1 - low);
    const float roll = -lean * (14 * (1 - stride) + 5 * stride);
    const float twist = glm::mix(1.f, 0.35f, aim) * heading;
    const float sway = 8 * stride * std::cos(swing);
    body.Turn(Hips, Euler(bend * 0.35f, heading * 0.8f + sway, roll * 0.3f));
    body.Turn(Spine, Euler(bend * 0.75f, glm::mix(heading * 0.8f, twist * 0.6f, 0.5f), roll * 0.7f));
    body.Turn(Chest, Euler(bend, twist * 0.6f - sway + 24 * aim, roll));
    body.Turn(Neck, Euler(bend * 0.5f, twist * 0.4f + 8 * aim, roll * 0.5f));
    body.Turn(Head, Euler(bend * 0.12f + 6 * aim, twist * 0.3f, roll * 0.2f - 8 * aim));

    // The legs: each foot goes round, half a step after the other one; who crouches has one foot ahead.
    for (const int side : {-1, 1}) {
        const FigureBone leg = side < 0 ? LeftUpperLeg : RightUpperLeg;
        const float turn = swing + (side < 0 ? 0 : std::numbers::pi_v<float>);
        const vec3 standing = joints[Hips] + joints[leg] + joints[leg + 1] + joints[leg + 2];
        const float width = glm::mix(1.f + 0.35f * aim + 0.25f * low, 0.45f, stride);
        const float split = -side * (0.07f * aim + 0.16f * low) * (1 - stride);
        const float lift = std::max(std::sin(turn), 0.f) * stride;
        const vec3 step(standing.x * width, 0, split + std::cos(turn) * stride * 0.36f);
        vec3 foot = course * step;
        foot.y = standing.y + lift * glm::mix(0.30f, 0.08f, low);
        const float heel = (side > 0 ? 38 * low * (1 - stride) : 0) +
                           stride * (glm::mix(50.f, 25.f, low) * std::max(std::sin(turn - 0.9f), 0.f) -
                                     18 * std::max(std::cos(turn), 0.f));
        foot.y += std::sin(glm::radians(std::max(heel, 0.f))) * 0.12f;
        const vec3 knee = course * vec3(side * (0.12f + 0.35f * low * (1 - stride)), 0, 1);
        body.Reach(leg, foot, knee, 1, course * Euler(heel, side * 8 * (1 - stride), 0));
    }

    // The arms: loosely at the sides, swinging against the legs, or both at the weapon.
    const quat chest = body.TurnOf(Chest);
    for (const int side : {-1, 1}) {
        const FigureBone arm = side < 0 ? LeftUpperArm : RightUpperArm;
        const vec3 shoulder = body.PlaceOf(arm);
        const float back = std::cos(swing) * side;  // against the leg of the same side
        const vec3 loose = shoulder + chest * glm::mix(vec3(side * 0.13f, -0.46f, 0.06f + 0.1f * low),
                                                       vec3(side * (0.10f - 0.12f * std::max(back, 0.f)),
                                                            -0.27f + 0.10f * back, 0.08f + 0.26f * back),
                                                       stride);
        const vec3 eyes = body.PlaceOf(Head) + vec3(0, 0.04f, 0);
        const vec3 held = eyes + (side > 0 ? vec3(0.10f, -0.10f, 0.24f) : vec3(0.05f, -0.10f, 0.52f));
        const vec3 elbow = glm::mix(chest * vec3(side * 0.35f, -0.15f, -1), vec3(side * 0.7f, -1, -0.1f), aim);
        const quat relaxed = chest * Euler(-30 * stride, 0, side * 6);
        const quat gripping = Euler(-90, side * -20, 0);
        body.Reach(arm, glm::mix(loose, held, aim), elbow, -1, Nlerp(relaxed, gripping, aim));
    }
    return pose;
}

PerBone<mat4> PlaceBones(const PerBone<vec3>& joints, const FigurePose& pose) {
    PerBone<mat4> places;
    for (int i = 0; i < FigureBones; ++i) {
        mat4 local = glm::mat4_cast(pose.rotations[i]);
        local[3] = vec4(bones[i].parent < 0 ? pose.hips : joints[i], 1);
        places[i] = bones[i].parent < 0 ? local : places[bones[i].parent] * local;
    }
    return places;
}

}  // namespace engine
