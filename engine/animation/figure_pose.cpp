#include "engine/animation/figure_pose.h"

#include <numbers>

#include "engine/base/fields.h"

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

    const PerBone<vec3>& GetJoints() const { return _joints; }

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

    // Bends an arm or a leg so that its end reaches the target or comes as near as it can (two-bone inverse
    // kinematics). The elbow or knee points towards `bend`, which is the limb's front when `front` is 1, and its back
    // when it is -1.
    void Reach(FigureBone upper, const vec3& target, const vec3& bend, float front, const quat& end) {
        const vec3 way = target - PlaceOf(upper);
        const vec3 direction = Normalize(way);
        const float a = glm::length(_joints[upper + 1]), b = glm::length(_joints[upper + 2]);
        // The limb approaches its full length softly. Otherwise the elbow or knee would snap straight.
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

// The bones and the posture's fields of one side of the body.
struct Side {
    float x;  // -1 left, 1 right
    FigureBone arm, leg;
    vec3 Posture::* hand;
    vec3 Posture::* wrist;
    float Posture::* elbow;
    vec3 Posture::* foot;
    float Posture::* heel;
};
constexpr Side sides[] = {{-1, LeftUpperArm, LeftUpperLeg, &Posture::leftHand, &Posture::leftWrist, &Posture::leftElbow,
                           &Posture::leftFoot, &Posture::leftHeel},
                          {1, RightUpperArm, RightUpperLeg, &Posture::rightHand, &Posture::rightWrist,
                           &Posture::rightElbow, &Posture::rightFoot, &Posture::rightHeel}};

// Values that trunk, legs and arms share.
struct Gait {
    float low;      // how low the figure crouches, 0 to 1
    float swing;    // the phase of the run in radians
    float heading;  // the direction of the legs in degrees
    float twist;    // how far the trunk turns with the legs, in degrees

    explicit Gait(const Posture& posture)
        : low(SmoothStep(posture.crouch)),
          swing(posture.phase * 2 * std::numbers::pi_v<float>),
          heading(std::clamp(posture.lean * 1.7f, -1.f, 1.f) * 75 * posture.stride),
          twist(glm::mix(1.f, 0.35f, posture.aim) * heading) {}
};

// The trunk bends forward when the figure crouches or runs, and leans to a side when it stands.
void PoseTrunk(Body& body, FigurePose& pose, const Posture& posture, const Gait& gait) {
    const auto& [low, swing, heading, twist] = gait;
    const float lean = posture.lean, aim = posture.aim, stride = posture.stride;
    pose.hips = body.GetJoints()[Hips] + posture.hips;
    pose.hips.x += lean * (1 - stride) * 0.16f;
    pose.hips.y += -0.05f * stride - 0.47f * low * (1 - 0.25f * stride) + 0.035f * stride * std::cos(2 * swing);
    pose.hips.z += -0.10f * low;

    const vec3 over(1, 1, -1);  // A tilt to the right is a negative roll.
    const vec3 turn = posture.trunk * over, nod = posture.head * over;
    const float bend = glm::mix(2.f + 16 * stride, 44.f, low) - 6 * aim * (1 - low);
    const float roll = -lean * (14 * (1 - stride) + 5 * stride);
    const float sway = 8 * stride * std::cos(swing);
    const float waist = glm::mix(heading * 0.8f, twist * 0.6f, 0.5f);
    body.Turn(Hips, Euler(vec3(bend * 0.35f, heading * 0.8f + sway, roll * 0.3f) + turn * 0.2f));
    body.Turn(Spine, Euler(vec3(bend * 0.75f, waist, roll * 0.7f) + turn * 0.6f));
    body.Turn(Chest, Euler(vec3(bend, twist * 0.6f - sway + 24 * aim, roll) + turn));
    body.Turn(Neck, Euler(vec3(bend * 0.5f, twist * 0.4f + 8 * aim, roll * 0.5f) + turn * 0.6f + nod * 0.5f));
    body.Turn(Head, Euler(vec3(bend * 0.12f + 6 * aim, twist * 0.3f, roll * 0.2f - 8 * aim) + turn * 0.3f + nod));
}

// In a run the feet go round half a step apart. A crouching figure has one foot ahead.
void PoseLeg(Body& body, const Posture& posture, const Gait& gait, const Side& side) {
    const float low = gait.low, aim = posture.aim, stride = posture.stride;
    const quat course = Euler(0, gait.heading, 0);
    const auto& joints = body.GetJoints();
    const float turn = gait.swing + (side.x < 0 ? 0 : std::numbers::pi_v<float>);
    const vec3 standing = joints[Hips] + joints[side.leg] + joints[side.leg + 1] + joints[side.leg + 2];
    const float width = glm::mix(1.f + 0.35f * aim + 0.25f * low, 0.45f, stride);
    const float split = -side.x * (0.07f * aim + 0.16f * low) * (1 - stride);
    const float lift = std::max(std::sin(turn), 0.f) * stride;
    const float push = glm::mix(50.f, 25.f, low) * std::max(std::sin(turn - 0.9f), 0.f);  // The toes push off.
    const float heel = (side.x > 0 ? 38 * low * (1 - stride) : 0) + posture.*side.heel +
                       stride * (push - 18 * std::max(std::cos(turn), 0.f));

    vec3 foot = course * vec3(standing.x * width, 0, split + std::cos(turn) * stride * 0.36f);
    foot.y = standing.y + lift * glm::mix(0.30f, 0.08f, low) + std::sin(glm::radians(std::max(heel, 0.f))) * 0.12f;
    const vec3 knee = course * vec3(side.x * (0.12f + 0.35f * low * (1 - stride)), 0, 1);
    body.Reach(side.leg, foot + posture.*side.foot, knee, 1, course * Euler(heel, side.x * 8 * (1 - stride), 0));
}

// An arm hangs at the side, swings against the leg in a run, or holds the weapon.
void PoseArm(Body& body, const Posture& posture, const Gait& gait, const Side& side, const vec3& weapon,
             const quat& muzzle) {
    const quat& chest = body.TurnOf(Chest);
    const float grip = std::max(posture.hold, posture.aim), stride = posture.stride;
    const float back = std::cos(gait.swing) * side.x;
    const vec3 hanging(side.x * 0.13f, -0.46f, 0.06f + 0.1f * gait.low);
    const vec3 running(side.x * (0.10f - 0.12f * std::max(back, 0.f)), -0.27f + 0.10f * back, 0.08f + 0.26f * back);
    const vec3 loose = body.PlaceOf(side.arm) + chest * glm::mix(hanging, running, stride);
    const vec3 held = side.x > 0 ? weapon : weapon + muzzle * WeaponLeftHand;

    // During a gesture the hand is in line with the lower arm, and the elbow hangs.
    const vec3& gesture = posture.*side.hand;
    const float busy = SmoothStep(glm::length(gesture) / 0.25f);
    const vec3 free = glm::mix(vec3(side.x * 0.35f, -0.15f, -1), vec3(side.x * 0.6f, -1, -0.2f), busy);
    const vec3 elbow = glm::mix(chest * free, vec3(side.x * 0.7f, -1, -0.1f), grip) +
                       chest * vec3(side.x * 2, 0.8f, 0) * posture.*side.elbow;
    const quat relaxed = chest * Euler(-30 * stride, 0, side.x * 6);
    const quat gripping = muzzle * Euler(-90, side.x * -20, 0);
    body.Reach(side.arm, glm::mix(loose, held, grip) + chest * gesture, elbow, -1, Nlerp(relaxed, gripping, grip));
    if (const vec3& wrist = posture.*side.wrist; busy > 0 || wrist != vec3(0))
        body.Turn(side.arm + 2, Nlerp(body.TurnOf(side.arm + 2), body.TurnOf(side.arm + 1), busy) * Euler(wrist));
}

}  // namespace

void Posture::Describe(Fields<Posture>& fields) {
    FIELDS(crouch, lean, aim, stride, phase, hold, hips, leftFoot, rightFoot, leftHand, rightHand);
    FIELDS(weapon, leftWrist, rightWrist, weaponTurn, trunk, head, leftElbow, rightElbow, leftHeel);
    FIELDS(rightHeel, jump, spin);
}

std::string_view GetName(FigureBone bone) { return bones[int(bone)].name; }
int GetParent(FigureBone bone) { return bones[int(bone)].parent; }

FigurePose PoseFigure(const PerBone<vec3>& joints, const Posture& posture) {
    FigurePose pose;
    Body body(joints, pose);
    const Gait gait(posture);
    PoseTrunk(body, pose, posture, gait);
    for (const Side& side : sides) PoseLeg(body, posture, gait, side);

    // The weapon is carried across the body, or held before the eyes to aim.
    const quat& chest = body.TurnOf(Chest);
    const vec3 carried = body.PlaceOf(Neck) + chest * vec3(0.15f, -0.34f, 0.18f);
    const vec3 aimed = body.PlaceOf(Head) + vec3(0.10f, -0.06f, 0.24f);
    const vec3 weapon = glm::mix(carried, aimed, posture.aim) + chest * posture.weapon;
    const quat muzzle =
        Nlerp(Euler(-28, gait.twist * 0.6f - 44, 0), NoRotation, posture.aim) * Euler(posture.weaponTurn);
    for (const Side& side : sides) PoseArm(body, posture, gait, side, weapon, muzzle);

    pose.hips.y += posture.jump;
    if (posture.spin != 0) {
        const quat round = Euler(0, posture.spin, 0);
        pose.hips = round * pose.hips;
        pose.rotations[Hips] = round * pose.rotations[Hips];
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
