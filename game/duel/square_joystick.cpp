/*
 * Turns the finger's place on a square pad into a direction from -1 to 1 on each axis, and into a
 * smoothed measure of how busily it moves sideways. Presses set the direction through Take, and
 * OnUpdate derives the activity from it. The pad ignores presses until Activate switches it on.
 */
#include "game/duel/square_joystick.h"

#include "engine/base/clock.h"
#include "engine/base/register.h"
#include "engine/ui/ui_tweens.h"

namespace game::Legacy {

REGISTER(SquareJoystick)
void SquareJoystick::Describe(Fields<SquareJoystick>& fields) {
    fields("joystickBackground", &SquareJoystick::joystickBackground);
    fields("joystickHandle", &SquareJoystick::joystickHandle)("image", &SquareJoystick::image);
    fields("toColor", &SquareJoystick::toColor)("restColor", &SquareJoystick::restColor);
    fields("pulseDuration", &SquareJoystick::pulseDuration);
}

void SquareJoystick::Activate(bool active) {
    _isActive = active;
    joystickBackground->SetLocalScale(vec3(active ? 1.f : 0.f));
    Rest();
    if (active) return;
    // Without this the last direction would still be read by those who ask after the pad is
    // switched off.
    inputVector = vec2(0);
    joystickHandle->SetAnchoredPosition(vec2(0));
}

void SquareJoystick::Blink() {
    constexpr float Growth = 1.1f;
    Rest();
    if (FingerOnScreen) return;
    // Each way takes half of pulseDuration, so there and back take all of it.
    _coloring = ColorTo(*image, toColor, pulseDuration / 2).With(Ease::Linear).BackAndForth();
    _growing = ScaleTo(image->GetTransform(), Growth, pulseDuration / 2).With(Ease::Linear).BackAndForth();
}

void SquareJoystick::Rest() {
    // The tweens must end before the values are reset, or they would overwrite them.
    _coloring.Kill();
    _growing.Kill();
    image->SetColor(restColor);
    image->GetTransform().SetLocalScale(vec3(1));
}

void SquareJoystick::OnPress(PointerEvent& event) {
    if (!_isActive) return;
    FingerOnScreen = true;
    Rest();
    Take(event.position);
}

void SquareJoystick::Take(vec2 screenPoint) {
    if (!_isActive) return;
    const Rect rect = joystickBackground->GetRect();
    const vec2 half = rect.GetSize() / 2.f;
    // Each axis is clamped alone, which makes the pad square. With a half size of 100, a point at
    // (150, -30) becomes (100, -30), and the direction (1, -0.3).
    const vec2 point = glm::clamp(joystickBackground->ScreenToLocal(screenPoint) - rect.GetCenter(), -half, half);
    joystickHandle->SetAnchoredPosition(point);
    inputVector = point / half;
}

void SquareJoystick::OnUpdate() {
    if (!_isActive) return;
    const float activity = GetActivity();
    const float follows = activity > JoystickActivity ? riseTime : fallTime;
    // The exponent makes the pace independent of the frame rate: after a time equal to follows,
    // about 63% of the gap is closed.
    JoystickActivity += (activity - JoystickActivity) * (1 - std::exp(-Clock::Current().GetDelta() / follows));
    // Stored last, because GetActivity compares the new x with that of the frame before.
    _prevX = inputVector.x;
}

float SquareJoystick::GetActivity() const {
    if (!FingerOnScreen) return 0;
    const float x = inputVector.x;
    const float held = InverseLerp(deadzone, 1, std::abs(x));
    const float changed = changeWeight * Clamp01(std::abs(x - _prevX) / changeScale);
    // Both values must lie outside the deadzone, so trembling around the centre is no flip. With a
    // deadzone of 0.1, going from 0.6 to -0.5 counts, and from 0.05 to -0.5 doesn't.
    const bool hasFlipped = std::min(std::abs(x), std::abs(_prevX)) > deadzone && (x >= 0) != (_prevX >= 0);
    return Clamp01(std::max(held, changed) + (hasFlipped ? flipBonus : 0));
}

}  // namespace game::Legacy
