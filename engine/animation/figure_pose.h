#pragma once
// Computes the pose of a fighter from a few numbers. The skeleton, the hit boxes and the silhouettes all use this pose,
// with or without a screen.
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
// Returns -1 for the hips, which have no parent.
int GetParent(FigureBone bone);

// An array with one element for each bone.
template <class T>
struct PerBone : std::array<T, FigureBones> {
    using std::array<T, FigureBones>::operator[];
    T& operator[](FigureBone bone) { return (*this)[size_t(bone)]; }
    const T& operator[](FigureBone bone) const { return (*this)[size_t(bone)]; }
};

// What the body does. The values can be combined freely.
struct Posture {
    float crouch = 0;  // 0 upright, 1 as low as it gets
    float lean = 0;    // -1 to the left, 1 to the right; a runner turns his legs that way
    float aim = 0;     // 1: both hands hold a weapon that points ahead
    float stride = 0;  // 0 standing, 1 running
    float phase = 0;   // From 0 to 1, each leg makes one step of the run.
    float hold = 0;    // 1: both hands hold a lowered weapon; `aim` takes precedence

    // Gestures are added to the pose that follows from the values above, in metres and degrees. Hands and weapon move
    // in the space of the chest, with x to the right and z ahead, and feet and hips in that of the figure.
    vec3 hips{0}, leftFoot{0}, rightFoot{0};
    vec3 leftHand{0}, rightHand{0}, weapon{0};
    vec3 leftWrist{0}, rightWrist{0}, weaponTurn{0};  // Euler angles
    vec3 trunk{0}, head{0};                           // bend forward, turn to the right, tilt to the right
    float leftElbow = 0, rightElbow = 0;              // 1: raised to the side
    float leftHeel = 0, rightHeel = 0;                // how far the heel is raised
    float jump = 0, spin = 0;                         // The whole body moves up, and turns to the right.

    static void Describe(Fields<Posture>& fields);
};

// The place of the left hand on a weapon, whose origin is the grip for the right hand and whose z points to its muzzle.
inline constexpr vec3 WeaponLeftHand{-0.05f, 0, 0.28f};

struct FigurePose {
    vec3 hips{0};             // relative to the figure
    PerBone<quat> rotations;  // each relative to its parent
};

// `rest` holds the place of each bone relative to its parent in the modelled figure, whose bones aren't rotated and
// whose arms are half raised to the sides.
FigurePose PoseFigure(const PerBone<vec3>& rest, const Posture& posture);

// Returns the matrices from each bone's space into the figure's.
PerBone<mat4> PlaceBones(const PerBone<vec3>& joints, const FigurePose& pose);

}  // namespace engine
