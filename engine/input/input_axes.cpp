/*
 * Answers axis names with numbers. Keys are read at the time of the call, while pointer and wheel
 * movement is summed from events into `_motion`. The sum carries the number of its frame, so
 * nobody has to reset it when the frame ends.
 */
#include "engine/input/input_axes.h"

#include <stdexcept>

#include "engine/application.h"
#include "engine/base/clock.h"

namespace engine {

InputAxes::InputAxes() : _input(*Application::Current().input) {
    _samples.Add(_input.OnFinger.Subscribe([this](const FingerSample& sample) {
        _motion = GetMotion();
        if (sample.finger == 0) _motion.pixels += sample.delta;
    }));
    _samples.Add(_input.OnWheel.Subscribe([this](const WheelSample& sample) {
        _motion = GetMotion();
        _motion.notches += sample.notches.y;
    }));
}

// A sum from an earlier frame counts as zero. The handlers store this result before they add to
// it, and so the first sample of a frame starts a new sum.
InputAxes::Motion InputAxes::GetMotion() const {
    const int64_t frame = Clock::Current().GetFrame();
    return _motion.frame == frame ? _motion : Motion{.frame = frame};
}

float InputAxes::Get(std::string_view axis) const {
    constexpr float Sensitivity = 0.1f;
    const auto held = [this](Key arrow, Key letter) {
        return _input.IsDown(arrow) || _input.IsDown(letter) ? 1.f : 0.f;
    };
    if (axis == "Horizontal") return held(Key::Right, Key::D) - held(Key::Left, Key::A);
    if (axis == "Vertical") return held(Key::Up, Key::W) - held(Key::Down, Key::S);
    // 30 pixels to the right in one frame give 3.
    if (axis == "Mouse X") return GetMotion().pixels.x * Sensitivity;
    if (axis == "Mouse Y") return GetMotion().pixels.y * Sensitivity;
    if (axis == "Mouse ScrollWheel") return GetMotion().notches * Sensitivity;
    throw std::invalid_argument("there is no input axis " + std::string(axis));
}

}  // namespace engine
