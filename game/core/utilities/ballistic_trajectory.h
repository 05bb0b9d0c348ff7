#pragma once
// How to throw something so that it hits a point on its parabola. Gravity is the positive size of the downward pull.
#include <optional>
#include <vector>

#include "engine/space/math.h"
#include "game/names.h"

namespace game {

class BallisticTrajectory {
public:
    // The launch velocities of that speed that hit the target: the low arc, then the high one; none when it is out of
    // reach.
    static std::vector<vec3> SolveBallisticArc(const vec3& start, float speed, const vec3& target, float gravity);
    // The same for a target that moves: the earlier hit first.
    static std::vector<vec3> SolveBallisticArc(const vec3& start, float speed, const vec3& target,
                                               const vec3& targetVelocity, float gravity);

    // A throw whose speed over the ground and whose highest point are given; the gravity follows.
    struct LateralArc {
        vec3 velocity;
        float gravity;
        vec3 impactPoint;
    };
    // `maxHeight` is a world height. None for a target straight above or below.
    static std::optional<LateralArc> SolveBallisticArcLateral(const vec3& start, float lateralSpeed, const vec3& target,
                                                              float maxHeight);
    // `maxHeightOffset` counts from the higher one of start and impact. None when the target can't be caught.
    static std::optional<LateralArc> SolveBallisticArcLateral(const vec3& start, float lateralSpeed, const vec3& target,
                                                              const vec3& targetVelocity, float maxHeightOffset);

    // How far a launch at 45 degrees flies that starts so high above the landing.
    static float BallisticRange(float speed, float gravity, float initialHeight);

    // The real roots of c0 x^n + ... + cn.
    static std::vector<double> SolveQuadric(double c0, double c1, double c2);
    static std::vector<double> SolveCubic(double c0, double c1, double c2, double c3);
    static std::vector<double> SolveQuartic(double c0, double c1, double c2, double c3, double c4);
};

}  // namespace game
