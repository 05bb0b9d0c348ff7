/*
 * Turns the passed part of a time into the done part of a change. Eased splits the Ease value into
 * a family and one of three forms, and derives each form from the slow start that In computes.
 * Punched stands apart: it swings around 0 and ends there.
 */
#include "engine/tween/ease.h"

#include <cmath>
#include <numbers>

namespace engine {

namespace {

constexpr float Pi = std::numbers::pi_v<float>;

// Must follow the order of the groups of three in Ease. OutCubic is 8: less 1 that is 7, and 7 / 3
// gives 2, Cubic, while 7 % 3 gives 1, Out.
enum Family { Sine, Quad, Cubic, Quart, Quint, Expo, Circ, Elastic, Back, Bounce };

float Bounced(float t) {  // falls onto 1 and springs off it three times
    constexpr float Gravity = 7.5625f, Unit = 2.75f;
    if (t < 1 / Unit) return Gravity * t * t;
    // Each piece is a parabola that reaches 1 at both ends; the lowest points are 0.75, 0.9375 and
    // 0.984375.
    if (t < 2 / Unit) return t -= 1.5f / Unit, Gravity * t * t + 0.75f;
    if (t < 2.5f / Unit) return t -= 2.25f / Unit, Gravity * t * t + 0.9375f;
    return t -= 2.625f / Unit, Gravity * t * t + 0.984375f;
}

// The slow start of each family; its other forms are this one mirrored.
float In(Family family, float t, float overshoot) {
    switch (family) {
        case Sine:
            return 1 - std::cos(t * Pi / 2);
        case Quad:
            return t * t;
        case Cubic:
            return t * t * t;
        case Quart:
            return t * t * t * t;
        case Quint:
            return t * t * t * t * t;
        case Expo:
            return std::exp2(10 * (t - 1));
        case Circ:
            return 1 - std::sqrt(1 - t * t);
        case Elastic:
            return -std::exp2(10 * (t - 1)) * std::sin((t - 1.075f) * 2 * Pi / 0.3f);
        case Back:
            return t * t * ((overshoot + 1) * t - overshoot);
        case Bounce:
            return 1 - Bounced(1 - t);
    }
    return t;
}

}  // namespace

float Eased(Ease ease, float t, float overshoot) {
    // The ends are set here because a formula may miss them: Expo gives 1 / 1024 at 0.
    if (t <= 0) return 0;
    if (t >= 1) return 1;
    if (ease == Ease::Linear) return t;
    const int index = static_cast<int>(ease) - 1;
    const auto family = static_cast<Family>(index / 3);
    switch (index % 3) {
        case 0:
            return In(family, t, overshoot);
        case 1:
            return 1 - In(family, 1 - t, overshoot);
        default:
            if (family == Back) overshoot *= 1.525f;  // half the way would show half the swing
            return t < 0.5f ? In(family, 2 * t, overshoot) / 2 : 1 - In(family, 2 - 2 * t, overshoot) / 2;
    }
}

float Punched(float t, int swings, float elasticity) {
    if (t <= 0 || t >= 1) return 0;
    // Each swing is half a sine wave. With two swings, t = 0.25 gives 0.75, and t = 0.75 gives
    // -0.25 times the elasticity.
    const float swing = std::sin(t * swings * Pi) * (1 - t);
    return swing < 0 ? swing * elasticity : swing;
}

}  // namespace engine
