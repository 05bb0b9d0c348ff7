/*
 * Turns the touches of one finger on a square pad into a direction, and into a smoothed measure of
 * how busily it moves sideways. Presses and drags write the direction as they arrive; the update
 * of each frame compares it with that of the frame before. While the pad is inactive, touches and
 * updates change nothing.
 */
#include "game/duel/turns/square_joystick.h"

#include "engine/base/clock.h"
#include "engine/base/register.h"
#include "engine/tasks/waits.h"
#include "engine/ui/graphic.h"

namespace game::Legacy {

constexpr float Tiny = 0.0001f;  // stands in for a divisor of 0

REGISTER(SquareJoystick)
void SquareJoystick::Describe(Fields<SquareJoystick>& fields) {
    FIELDS(joystickBackground, joystickHandle, image, toColor, restColor, fromColor, pulseDuration, deadzone, riseTime);
    FIELDS(fallTime, changeScale, changeWeight, flipBonus);
}

void SquareJoystick::Activate(bool active) {
    _isActive = active;
    joystickBackground->SetLocalScale(vec3(active ? 1.f : 0.f));
    image->SetColor(restColor);
    if (active) return;
    inputVector = vec2(0);
    joystickHandle->SetAnchoredPosition(vec2(0));
}

void SquareJoystick::Blink() {
    StopSequence(_blinkCoroutine);
    _blinkCoroutine = StartSequence(Pulse());
}

Task<> SquareJoystick::Pulse() {
    constexpr float Growth = 0.1f;
    for (float time = 0; !FingerOnScreen; time += Clock::Current().GetDelta()) {
        // A triangle wave with pulseDuration as its period: with 0.3 s it is 0 at the start, 1
        // after 0.15 s and 0 again after 0.3 s.
        const float pulse = 1 - std::abs(Repeat(2 * time / pulseDuration, 2) - 1);
        image->SetColor(Lerp(fromColor, toColor, pulse));
        image->GetTransform().SetLocalScale({1 + Growth * pulse, 1 + Growth * pulse, 1});
        co_await NextFrame();
    }
    image->SetColor(restColor);
    image->GetTransform().SetLocalScale(vec3(1));
}

void SquareJoystick::OnRelease(PointerEvent& event) {
    if (event.finger == _finger) FingerOnScreen = false;
}

void SquareJoystick::Take(const PointerEvent& event) {
    if (!_isActive || (FingerOnScreen && event.finger != _finger)) return;
    _finger = event.finger;
    FingerOnScreen = true;
    const Rect rect = joystickBackground->GetRect();
    const vec2 half = rect.GetSize() / 2.f;
    // Each axis is clamped by itself, so the corners can be reached. With a half width of 100, a
    // finger 150 to the right gives 100, an input of 1.
    const vec2 point = glm::clamp(joystickBackground->ScreenToLocal(event.position) - rect.GetCenter(), -half, half);
    joystickHandle->SetAnchoredPosition(point);
    inputVector = point / half;
    savedY = inputVector.y;
}

void SquareJoystick::OnUpdate() {
    if (!_isActive) return;
    const float activity = GetActivity();
    const float follows = std::max(activity > JoystickActivity ? riseTime : fallTime, Tiny);
    // Closes about 63% of the gap within riseTime or fallTime, whatever the frame rate.
    JoystickActivity += (activity - JoystickActivity) * (1 - std::exp(-Clock::Current().GetDelta() / follows));
    // Must follow GetActivity, which would otherwise see no movement.
    _prevX = inputVector.x;
}

float SquareJoystick::GetActivity() const {
    if (!FingerOnScreen) return 0;
    const float x = inputVector.x;
    const float held = InverseLerp(deadzone, 1, std::abs(x));
    const float changed = changeWeight * Clamp01(std::abs(x - _prevX) / std::max(changeScale, Tiny));
    // Both positions must lie outside the deadzone, so trembling around the centre is no flip.
    // From -0.2 to 0.2 gives 0.4 / 0.6 = 0.67 for the change, and 0.82 with the bonus.
    const bool hasFlipped = std::min(std::abs(x), std::abs(_prevX)) > deadzone && (x >= 0) != (_prevX >= 0);
    return Clamp01(std::max(held, changed) + (hasFlipped ? flipBonus : 0));
}

}  // namespace game::Legacy
