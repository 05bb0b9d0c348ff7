/*
 * Finds launch velocities by turning each throw into a polynomial in the flight time or a formula
 * for the angle. A moving target under known gravity gives a quartic, which is solved through a
 * cubic and two quadratics. A throw with a given speed over the ground first finds its flight
 * time, and ArcThrough then derives the vertical speed and the gravity from three heights. The
 * functions share no state, and an unreachable target gives an empty result.
 */
#include "game/core/utilities/ballistic_trajectory.h"

#include <numbers>

#include "game/core/utilities/movement_math.h"

namespace game {

namespace {

// The tolerance is absolute. It lets a discriminant that rounding moved slightly off 0 still count
// as a repeated root.
bool IsZero(double value) { return std::abs(value) < 1e-9; }

// Undoes the substitution x = y - by, which the cubic and the quartic use to lose their second
// term.
std::vector<double> Shifted(std::vector<double> roots, double by) {
    for (double& root : roots) root -= by;
    return roots;
}

// A parabola through three heights: at the start, at its top and at the impact after `time` seconds.
BallisticTrajectory::LateralArc ArcThrough(vec3 groundVelocity, float start, float top, const vec3& impact,
                                           float time) {
    // The top is placed at half the time. Heights 0, 5 and 0 over 2 seconds give an upward speed
    // of 20 / 2 = 10 and a gravity of 40 / 4 = 10.
    groundVelocity.y = -(3 * start - 4 * top + impact.y) / time;
    return {groundVelocity, -4 * (start - 2 * top + impact.y) / (time * time), impact};
}

}  // namespace

std::vector<double> BallisticTrajectory::SolveQuadric(double c0, double c1, double c2) {
    // Divides by c0, which must not be 0. For x^2 - 3x + 2, p is -1.5 and d is 0.25, so the roots
    // are 2 and 1, the larger first.
    const double p = c1 / (2 * c0), d = p * p - c2 / c0;
    if (IsZero(d)) return {-p};
    if (d < 0) return {};
    return {std::sqrt(d) - p, -std::sqrt(d) - p};
}

std::vector<double> BallisticTrajectory::SolveCubic(double c0, double c1, double c2, double c3) {
    const double a = c1 / c0, b = c2 / c0, c = c3 / c0;
    // x = y - a / 3 leaves y^3 + 3 p y + 2 q.
    const double p = (b - a * a / 3) / 3, q = (2.0 / 27 * a * a * a - a * b / 3 + c) / 2;
    // The sign of d picks the case: a repeated root at 0, three real roots below it, one above.
    // For x^3 - 6x^2 + 11x - 6, p is -1/3, q is 0 and d is -1/27; the angle is 30 degrees, and the
    // roots are 3, 2 and 1.
    const double d = q * q + p * p * p;
    if (IsZero(d)) {
        if (IsZero(q)) return {-a / 3};
        const double u = std::cbrt(-q);
        return Shifted({2 * u, -u}, a / 3);
    }
    if (d < 0) {
        const double angle = std::acos(-q / std::sqrt(-p * p * p)) / 3, t = 2 * std::sqrt(-p);
        constexpr double Third = std::numbers::pi / 3;
        return Shifted({t * std::cos(angle), -t * std::cos(angle + Third), -t * std::cos(angle - Third)}, a / 3);
    }
    return {std::cbrt(std::sqrt(d) - q) - std::cbrt(std::sqrt(d) + q) - a / 3};
}

std::vector<double> BallisticTrajectory::SolveQuartic(double c0, double c1, double c2, double c3, double c4) {
    const double a = c1 / c0, b = c2 / c0, c = c3 / c0, d = c4 / c0;
    // x = y - a / 4 leaves y^4 + p y^2 + q y + r.
    const double p = b - 3.0 / 8 * a * a, q = a * a * a / 8 - a * b / 2 + c;
    const double r = -3.0 / 256 * a * a * a * a + a * a * b / 16 - a * c / 4 + d;
    std::vector<double> roots;
    // Without a constant term y = 0 is a root, and dividing by y leaves the cubic y^3 + p y + q.
    if (IsZero(r)) {
        roots = SolveCubic(1, 0, p, q);
        roots.push_back(0);
    } else {
        // One root of the resolvent splits it into two quadratics.
        const double z = SolveCubic(1, -p / 2, -r, r * p / 2 - q * q / 8).front();
        // The factors are (y^2 + v y + z - u)(y^2 - v y + z + u), with u and v as the square roots
        // of these two values.
        double u = z * z - r, v = 2 * z - p;
        // Rounding can leave a zero slightly negative, which would otherwise end in the empty
        // result below.
        if (IsZero(u)) u = 0;
        if (IsZero(v)) v = 0;
        if (u < 0 || v < 0) return {};
        u = std::sqrt(u);
        // Multiplied out, the factors have the linear term 2 u v y. It must equal q y, so v takes
        // the sign of q.
        v = q < 0 ? -std::sqrt(v) : std::sqrt(v);
        roots = SolveQuadric(1, v, z - u);
        for (const double root : SolveQuadric(1, -v, z + u)) roots.push_back(root);
    }
    return Shifted(std::move(roots), a / 4);
}

std::vector<vec3> BallisticTrajectory::SolveBallisticArc(const vec3& start, float speed, const vec3& target,
                                                         float gravity) {
    const vec3 way = target - start, ground = ExcludeY(way);
    const float x = glm::length(ground), speed2 = speed * speed;
    // This is the discriminant for the tangent of the launch angle; below 0 the speed is too low.
    // Speed 10 and gravity 10 just reach a level target 10 away: 10000 - 10 * 1000 = 0, and both
    // angles are 45 degrees.
    const float root = speed2 * speed2 - gravity * (gravity * x * x + 2 * way.y * speed2);
    if (root < 0) return {};
    const float low = std::atan2(speed2 - std::sqrt(root), gravity * x);
    const float high = std::atan2(speed2 + std::sqrt(root), gravity * x);
    const auto velocity = [&](float angle) {
        return Normalize(ground) * (std::cos(angle) * speed) + WorldUp * (std::sin(angle) * speed);
    };
    if (low == high) return {velocity(low)};
    return {velocity(low), velocity(high)};
}

std::vector<vec3> BallisticTrajectory::SolveBallisticArc(const vec3& start, float speed, const vec3& target,
                                                         const vec3& targetVelocity, float gravity) {
    const glm::dvec3 way(target - start), v(targetVelocity);
    const double fall = -0.5 * gravity;
    // At the hit, the way to the target plus its motion and the drop made up for is as long as
    // speed * time. Squaring both sides gives this quartic in the time. Its first coefficient
    // comes from gravity, which must not be 0.
    std::vector<double> times = SolveQuartic(fall * fall, -2 * v.y * fall,
                                             glm::dot(v, v) - 2 * way.y * fall - static_cast<double>(speed) * speed,
                                             2 * glm::dot(way, v), glm::dot(way, way));
    std::ranges::sort(times);
    std::vector<vec3> velocities;
    // The times are sorted, so these are the two earliest hits. Skipping times up to 0 also keeps
    // the division valid.
    for (const double time : times)
        if (time > 0 && velocities.size() < 2)
            velocities.emplace_back((way + v * time - glm::dvec3(0, fall * time * time, 0)) / time);
    return velocities;
}

std::optional<BallisticTrajectory::LateralArc> BallisticTrajectory::SolveBallisticArcLateral(const vec3& start,
                                                                                             float lateralSpeed,
                                                                                             const vec3& target,
                                                                                             float maxHeight) {
    const vec3 ground = ExcludeY(target - start);
    const float distance = glm::length(ground);
    // Without a distance over the ground there is no direction to throw in, and the flight time
    // would be 0.
    if (distance == 0) return std::nullopt;
    return ArcThrough(Normalize(ground) * lateralSpeed, start.y, maxHeight, target, distance / lateralSpeed);
}

std::optional<BallisticTrajectory::LateralArc> BallisticTrajectory::SolveBallisticArcLateral(
    const vec3& start, float lateralSpeed, const vec3& target, const vec3& targetVelocity, float maxHeightOffset) {
    const vec3 way = ExcludeY(target - start), v = ExcludeY(targetVelocity);
    // Solves |way + v * time| = lateralSpeed * time on the ground. A target 10 ahead that flees at
    // 3 from a throw at 5 gives -16 t^2 + 60 t + 100 = 0, with the roots 5 and -1.25; only 5 is
    // kept.
    std::vector<double> times =
        SolveQuadric(glm::dot(v, v) - lateralSpeed * lateralSpeed, 2 * glm::dot(way, v), glm::dot(way, way));
    std::erase_if(times, [](double time) { return !(time > 0); });
    if (times.empty()) return std::nullopt;
    const float time = static_cast<float>(*std::ranges::min_element(times));
    // The time comes from the ground motion alone, but the impact point follows the target's
    // vertical motion too.
    const vec3 impact = target + targetVelocity * time;
    return ArcThrough(Normalize(ExcludeY(impact - start)) * lateralSpeed, start.y,
                      std::max(start.y, impact.y) + maxHeightOffset, impact, time);
}

float BallisticTrajectory::BallisticRange(float speed, float gravity, float initialHeight) {
    const float side = speed * 0.70710677f;  // both parts of the velocity at 45 degrees
    // The first `side` is the speed over the ground, and the rest is the flight time. Speed 10,
    // gravity 10 and height 0 give about 10.
    return side / gravity * (side + std::sqrt(side * side + 2 * gravity * initialHeight));
}

}  // namespace game
