#pragma once
#include <cstdint>

namespace engine {

// How a change is spread over its time. In: slow at the start; Out: slow at the end. Back and Elastic go beyond the end
// before they settle, Bounce falls back from it.
enum class Ease : uint8_t {
    Linear,
    InSine,
    OutSine,
    InOutSine,
    InQuad,
    OutQuad,
    InOutQuad,
    InCubic,
    OutCubic,
    InOutCubic,
    InQuart,
    OutQuart,
    InOutQuart,
    InQuint,
    OutQuint,
    InOutQuint,
    InExpo,
    OutExpo,
    InOutExpo,
    InCirc,
    OutCirc,
    InOutCirc,
    InElastic,
    OutElastic,
    InOutElastic,
    InBack,
    OutBack,
    InOutBack,
    InBounce,
    OutBounce,
    InOutBounce,
};

// Back goes about a tenth beyond the end with this.
inline constexpr float UsualOvershoot = 1.70158f;

// The part of the change that is done when the part t of the time has passed; exactly 0 at 0 and 1 at 1.
float Eased(Ease ease, float t, float overshoot = UsualOvershoot);

// A blow and its echoes: swings to 1 and back to 0, then to the other side and back, with less force each time. With
// elasticity 1 the other side gets the same force, with 0 nothing.
float Punched(float t, int swings, float elasticity);

}  // namespace engine
