/*
 * Follows one finger and turns its way into smoothed turns of the aim, with a sway that depends on
 * the weapon's stability. OnUpdate decides when a swipe begins and ends, while OnFixedUpdate
 * measures the finger and raises the moves, so both share the finger's index and last position.
 * Ending a swipe clears the smoothing and the pace, so that nothing carries over into the next
 * one.
 */
#include "game/duel/aim_input.h"

#include "engine/application.h"
#include "engine/base/clock.h"
#include "engine/base/register.h"
#include "engine/input/input.h"
#include "engine/ui/pointers.h"
#include "engine/ui/ui.h"
#include "game/combat/combat_attributes.h"
#include "game/core/constants.h"
#include "game/core/tags.h"
#include "game/duel/fighters/unit.h"
#include "game/services/connection/connection_manager.h"
#include "game/services/scene_data/data_manager.h"
#include "game/units/device.h"

namespace game::Legacy {

namespace {

constexpr float SmallestMove = 0.0001f;  // degrees
constexpr float UsualFrameRate = 60;     // the moves were tuned for
constexpr float SteadyStability = 124;   // of a weapon that doesn't sway at all
constexpr float SwayStrength = 0.0013f;

}  // namespace

REGISTER(AimInput)
void AimInput::Describe(Fields<AimInput>& fields) {
    fields("smoothTime", &AimInput::smoothTime)("sensitivity", &AimInput::sensitivity)("fineShare",
                                                                                       &AimInput::fineShare);
}

void AimInput::Construct(DataManager& dataManager, ConnectionManager& connection) {
    _dataManager = &dataManager;
    _connection = &connection;
}

void AimInput::OnEnable() {
    WhileEnabled(_connection->OnConnectionResult.Subscribe([this](bool result) { OnConnectionResult(result); }));
    // The event only tells of later results, so the last known one is taken as the start.
    _internetConnection = _connection->PreviousConnectionResult();
}

void AimInput::Activate(bool active) {
    _isActive = active;
    // Deactivation raises no OnSwipeEnd, so a swipe that is cut off this way doesn't fire.
    if (!active) ForceStopSwipe();
}

void AimInput::ForceStopSwipe() {
    _finger.reset();
    _currentDelta = _velocity = vec2(0);
    _pace = 0;
}

// A finger that came down in this frame, beside all controls.
const Finger* AimInput::FindStart() {
    for (const Finger& finger : Application::Current().input->GetFingers()) {
        const PointerEvent* pointer = Ui::Current().pointers->Find(finger.index);
        // A finger without a pointer counts as beside the controls. Only the frame of the touch
        // matters: a finger that came down on a control can't start a swipe by sliding off it.
        if (finger.phase == Finger::Phase::Began && !(pointer && pointer->over)) return &finger;
    }
    return nullptr;
}

const Finger* AimInput::Find(int index) {
    for (const Finger& finger : Application::Current().input->GetFingers())
        if (finger.index == index && finger.phase != Finger::Phase::Ended) return &finger;
    return nullptr;
}

void AimInput::OnUpdate() {
    if (!_isActive) return;
    if (_finger && !Find(*_finger)) {
        // The state is cleared before the event, so listeners already find the swipe over.
        ForceStopSwipe();
        OnSwipeEnd.Raise();
    }
    if (_finger) return;
    if (const Finger* start = FindStart()) {
        _finger = start->index;
        // The first measurement counts from where the finger came down. An older position would
        // make the aim jump.
        _previousPosition = start->position;
        _swipeTime = 0;
        // If the player or his weapon can't be found, the value stays unset, the sway is at its
        // full strength, and the next swipe tries again.
        if (!_stability) TakeStability();
    }
}

void AimInput::OnFixedUpdate() {
    // A lost connection stops the moves, but OnUpdate still notices when the finger is lifted.
    if (!_isActive || !_internetConnection || !_finger) return;
    const Finger* finger = Find(*_finger);
    if (!finger) return;  // the next update ends the swipe
    const float step = Clock::Current().GetFixedStep();
    _swipeTime += step;
    _currentDelta = SmoothDamp(_currentDelta, Measure(finger->position, step), _velocity, smoothTime, step) +
                    GetSway(step) * SwayStrength;
    // The factor keeps the speed equal for different fixed steps: it is 1 for a step of 1/60 s and
    // 1.2 for 0.02 s. The threshold applies before it.
    if (glm::length(_currentDelta) > SmallestMove) OnSwipeMove.Raise(_currentDelta * step * UsualFrameRate);
}

// How far the finger has moved, in degrees.
vec2 AimInput::Measure(vec2 position, float step) {
    constexpr float QuickPace = 0.6f;
    constexpr float PaceTime = 0.1f;  // seconds: fingers come in leaps, once a picture, which say little alone
    // Both axes are divided by the screen's width, so equal ways in pixels turn the aim equally in
    // each direction.
    const vec2 way = (position - std::exchange(_previousPosition, position)) /
                     static_cast<float>(Application::Current().screen.size.x);
    _pace = Lerp(_pace, glm::length(way) / step, step / PaceTime);
    // With the default values a creeping finger turns the aim 3.5 degrees per screen width. A pace
    // of 0.3 gives 6.75 degrees, and a pace of 0.6 or more the full 10.
    return way * (sensitivity * Lerp(fineShare, 1.f, Clamp01(_pace / QuickPace)));
}

void AimInput::TakeStability() {
    const Unit* player = _dataManager->GetData<Unit>(Constants::PlayerId);
    const Device* weapon = player ? player->GetValue<VariablesTag, DeviceAttribute>().Get() : nullptr;
    // An attribute of 62 gives 0.5, and 124 or more gives 1.
    if (weapon) _stability = Clamp01(weapon->GetValue<CharacteristicsTag, AimStabilityAttribute>() / SteadyStability);
}

// Breath and pulse: slow waves and a little trembling.
vec2 AimInput::GetSway(float step) const {
    const float t = _swipeTime;
    // The two axes have different frequencies, so the breath draws a wandering path that repeats
    // only after about 63 seconds.
    const vec2 breath = vec2(std::sin(0.8f * t), std::sin(1.1f * t + 1)) * 0.2f;
    const vec2 trembling = (vec2(GradientNoise(10 * t, 0), GradientNoise(0, 10 * t)) - 0.5f) * 0.1f;
    // A stability of 1 removes the sway and 0.5 halves it.
    return (breath + trembling) * ((1 - StabilityFactor()) * step * UsualFrameRate);
}

}  // namespace game::Legacy
