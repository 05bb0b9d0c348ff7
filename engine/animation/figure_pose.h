#pragma once
// The one pose of a fighter: what the skeleton shows, the hit boxes follow and the silhouettes are cut from, with or
// without a screen.
#include <array>
#include <string_view>

#include "engine/space/rotation.h"

namespace engine {

template <class T>
class Fields;

// The bones of a figure, parents first. The figure stands on the ground at its origin and faces z. In its own space an
// arm or a leg runs down along y, with its front to z; all others are upright.
enum class FigureBone : uint8_t {
    Hips,
    Spine,
    Chest,
    Neck,
    Head,
    LeftUpperArm,
    LeftLowerArm,
    LeftHand,
    RightUpperArm,
    RightLowerArm,
    RightHand,
    LeftUpperLeg,
    LeftLowerLeg,
    LeftFoot,
    RightUpperLeg,
    RightLowerLeg,
    RightFoot,
};
inline constexpr int FigureBones = 17;

std::string_view GetName(FigureBone bone);
// None (-1) for the hips.
int GetParent(FigureBone bone);

// Something for each bone.
template <class T>
struct PerBone : std::array<T, FigureBones> {
    using std::array<T, FigureBones>::operator[];
    T& operator[](FigureBone bone) { return (*this)[size_t(bone)]; }
    const T& operator[](FigureBone bone) const { return (*this)[size_t(bone)]; }
};

// What the body does. Every mix of these is a pose.
struct Posture {
    float crouch = 0;  // 0 upright, 1 as low as it gets
    float lean = 0;    // -1 to the left, 1 to the right; who runs turns the legs that way
    float aim = 0;     // 1: both hands at a weapon that points ahead
    float stride = 0;  // 0 stands, 1 runs
    float phase = 0;   // of the run: 0 to 1 is a step with each leg
    float hold = 0;    // 1: both hands at a weapon that is lowered, unless it aims

    // Gestures: what is added to all that, in metres and degrees. Hands and weapon are moved as the chest sees it, x to
    // the right and z ahead; feet and hips as the figure does.
    vec3 hips{0}, leftFoot{0}, rightFoot{0};
    vec3 leftHand{0}, rightHand{0}, weapon{0};
    vec3 leftWrist{0}, rightWrist{0}, weaponTurn{0};  // Euler angles
    vec3 trunk{0}, head{0};                           // each forward, round to the right, over to the right
    float leftElbow = 0, rightElbow = 0;              // 1: lifted to the side
    float leftHeel = 0, rightHeel = 0;                // lifted
    float jump = 0, spin = 0;                         // of the whole body: up, and round to the right

    static void Describe(Fields<Posture>& fields);
};

// Where the hands are at a weapon, in its space: the grip is its origin, z its muzzle's direction.
inline constexpr vec3 WeaponLeftHand{-0.05f, 0, 0.28f};

struct FigurePose {
    vec3 hips{0};             // relative to the figure
    PerBone<quat> rotations;  // each relative to its parent
};

// `rest` holds the place of each bone relative to its parent, as the figure was modelled: not turned, with the arms
// half raised to the sides.
FigurePose PoseFigure(const PerBone<vec3>& rest, const Posture& posture);

// From each bone's space into the figure's.
PerBone<mat4> PlaceBones(const PerBone<vec3>& joints, const FigurePose& pose);

}  // namespace engine
