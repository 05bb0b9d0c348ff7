/*
 * Follows one finger from its touch to its lifting and reports its way as smoothed turns of the
 * aim, with a sway on top. OnUpdate finds the start and the end of a swipe, while OnFixedUpdate
 * measures the way, smooths it and raises OnSwipeMove. UnstableAim runs beside them during a swipe
 * and leaves the sway of each step in _of. ForceStopSwipe clears all of this state, so nothing of
 * one swipe reaches the next.
 */
#include "game/duel/turns/aim_input.h"

#include "engine/application.h"
#include "engine/base/clock.h"
#include "engine/base/register.h"
#include "engine/input/input.h"
#include "engine/tasks/waits.h"
#include "engine/ui/pointers.h"
#include "engine/ui/ui.h"
#include "game/combat/combat_attributes.h"
#include "game/connection/connection_manager.h"
#include "game/core/attributes/tags.h"
#include "game/core/ids/constants.h"
#include "game/core/utilities/movement_math.h"
#include "game/duel/fighters/unit.h"
#include "game/figures/devices/device.h"
#include "game/services/scene_data/data_manager.h"

namespace game::Legacy {

namespace {

constexpr float SmallestMove = 0.0001f;  // degrees
constexpr float UsualFrameRate = 60;     // the moves were tuned for
constexpr float SteadyStability = 124;   // of a weapon that doesn't sway at all
constexpr float SwayStrength = 0.0013f;
constexpr float LeastLevel = 5, MostLevel = 20;

}  // namespace

REGISTER(AimInput)
void AimInput::Describe(Fields<AimInput>& fields) { FIELDS(smoothTime, sensitivity, releaseNoSmoothing); }

void AimInput::OnEnable() {
    // The event tells only of later results, so the latest one is fetched here.
    _internetConnection = _connectionManager->PreviousConnectionResult();
    WhileEnabled(_connectionManager->OnConnectionResult.Subscribe([this](bool result) { OnConnectionResult(result); }));
}

void AimInput::Activate(bool active) {
    _isActive = active;
    if (!active) ForceStopSwipe();
}

// ---- the finger

// A finger that came down in this frame, beside all controls.
const Finger* AimInput::FindStart() {
    if (!Ui::Current().takesInput) return nullptr;
    for (const Finger& finger : Application::Current().input->GetFingers()) {
        const PointerEvent* pointer = Ui::Current().pointers->Find(finger.index);
        // A finger that began on a control is passed over, but the search goes on, so another
        // finger can still start a swipe.
        if (finger.phase == Finger::Phase::Began && !(pointer && pointer->over)) return &finger;
    }
    return nullptr;
}

const Finger* AimInput::FindAimFinger() const {
    for (const Finger& finger : Application::Current().input->GetFingers())
        if (finger.index == _aimFingerId && finger.phase != Finger::Phase::Ended) return &finger;
    return nullptr;
}

void AimInput::OnUpdate() {
    if (!_isActive) return;
    if (_isSwiping) {
        if (!FindAimFinger()) EndSwipe();
    } else if (const Finger* start = FindStart()) {
        StartSwipe(*start);
    }
}

void AimInput::StartSwipe(const Finger& finger) {
    _aimFingerId = finger.index;
    // The way is measured from the touch; with an older position the aim would jump at the first
    // step.
    _previousPosition = finger.position;
    _isSwiping = true;
    _accumulatedDelta = vec2(0);
    StopSequence(_unstableAimCoroutine);
    _unstableAimCoroutine = StartSequence(UnstableAim());
}

void AimInput::EndSwipe() {
    // The state is cleared before the event, so its handlers already find the swipe ended.
    ForceStopSwipe();
    OnSwipeEnd.Raise();
}

void AimInput::ForceStopSwipe() {
    _isSwiping = false;
    _aimFingerId = NoFinger;
    _accumulatedDelta = _targetDelta = _currentDelta = _velocity = vec2(0);
    StopSequence(_unstableAimCoroutine);
    _of = vec2(0);  // The last sway would let the scope drift in the next turn.
}

// ---- the aim

void AimInput::ProcessPosition(vec2 position) {
    const vec2 way = position - std::exchange(_previousPosition, position);
    // On a screen of 1000 by 2000 pixels with a sensitivity of 10, a way of 100 pixels gives 1 to
    // the side, but 0.5 upwards.
    _accumulatedDelta = way / vec2(Application::Current().screen.size) * sensitivity;
}

void AimInput::Smooth() {
    _currentDelta = SmoothDamp(_currentDelta, _targetDelta, _velocity, smoothTime, Clock::Current().GetFixedStep());
}

void AimInput::OnFixedUpdate() {
    // Without a connection the aim stands still, though OnUpdate still follows the finger.
    if (!_isActive || !_internetConnection) return;
    if (const Finger* finger = _isSwiping ? FindAimFinger() : nullptr) ProcessPosition(finger->position);
    // Taking the way and leaving zero keeps it from being counted twice. A resting finger thus
    // gives a target of zero, towards which the aim slows down.
    _targetDelta = std::exchange(_accumulatedDelta, vec2(0));
    Smooth();
    _currentDelta += _of * SwayStrength;
    // The factor is 1 at a step of 1/60 second and 1.2 at 0.02, so the aim turns equally fast at
    // either step length.
    if (glm::length(_currentDelta) > SmallestMove)
        OnSwipeMove.Raise(_currentDelta * Clock::Current().GetFixedStep() * UsualFrameRate);
}

void AimInput::FlushMoveNow(vec2 currentPosition) {
    ProcessPosition(currentPosition);
    _targetDelta = std::exchange(_accumulatedDelta, vec2(0));
    // Smoothing would hold back part of the last way, and no later step would make up for it once
    // the swipe has ended. So the whole way is reported, and the velocity is dropped with it.
    if (releaseNoSmoothing) {
        _currentDelta = _targetDelta;
        _velocity = vec2(0);
    } else {
        Smooth();
    }
    const vec2 move = (_currentDelta + _of * SwayStrength) * Clock::Current().GetDelta() * UsualFrameRate;
    if (glm::length(move) > SmallestMove) OnSwipeMove.Raise(move);
}

// ---- the sway

float AimInput::StabilityFactor() const { return Clamp01((_stabilityLevel - LeastLevel) / (MostLevel - LeastLevel)); }

void AimInput::ComputeStability() {
    const Unit* player = _dataManager->GetData<Unit>(Constants::PlayerId);
    const Device* weapon = player ? player->GetValue<VariablesTag, DeviceAttribute>().Get() : nullptr;
    // The level stays 0 without a weapon, so the next swipe tries again.
    if (!weapon) return;
    const float stability = weapon->GetValue<CharacteristicsTag, AimStabilityAttribute>();
    // A stability of 62 is half of 124 and gives a level of 12.5. StabilityFactor makes (12.5 - 5)
    // / 15 = 0.5 of it, which halves the sway.
    _stabilityLevel = Remap(stability, 0, SteadyStability, LeastLevel, MostLevel);
}

// Breath and pulse move the aim in slow waves, with a little trembling.
Task<> AimInput::UnstableAim() {
    // 0 means not computed yet; a stability of 0 already gives 5. Once set, the level is kept for
    // later swipes.
    if (_stabilityLevel == 0) ComputeStability();
    for (float t = 0;;) {
        const float step = Clock::Current().GetFixedStep();
        t += step;
        // The two waves last about 7.9 and 5.7 seconds, so the aim wanders in loops instead of
        // swinging along one line.
        const vec2 breath = vec2(std::sin(0.8f * t), std::sin(1.1f * t + 1)) * 0.2f;
        // Taking off a half centres the noise around zero; otherwise the trembling would push the
        // aim to one side.
        const vec2 trembling = (vec2(GradientNoise(10 * t, 0), GradientNoise(0, 10 * t)) - 0.5f) * 0.1f;
        _of = (breath + trembling) * ((1 - StabilityFactor()) * step * UsualFrameRate);
        co_await FixedStep();
    }
}

}  // namespace game::Legacy
