/*
 * Draws an object partway between two simulated places. Fixed steps are counted and timed, the
 * next update turns them into the pair `_from` and `_to`, and a sequence started on enabling
 * writes the blend after the late updates. At the start of the next frame it restores `_to`, so
 * that movement goes on from the true place.
 */
#include "engine/render/smooth_motion.h"

#include "engine/application.h"
#include "engine/base/clock.h"
#include "engine/base/register.h"
#include "engine/render/graphics.h"
#include "engine/scene/transform.h"
#include "engine/tasks/waits.h"

namespace engine {

REGISTER(SmoothMotion)

SmoothMotion::Place SmoothMotion::Read() const {
    return {GetTransform().GetLocalPosition(), GetTransform().GetLocalRotation()};
}
void SmoothMotion::Write(const Place& place) const {
    GetTransform().SetLocalPosition(place.position);
    GetTransform().SetLocalRotation(place.rotation);
}

void SmoothMotion::OnEnable() {
    _from = _to = Read();
    StartSequence(Show());
}

void SmoothMotion::OnFixedUpdate() {
    // The first step after an update starts a new count; frames without steps keep the old one.
    if (!std::exchange(_hasStepped, true)) _steps = 0;
    ++_steps;
    _stepTime = Clock::Current().GetTime();
}

void SmoothMotion::OnUpdate() {
    if (!std::exchange(_hasStepped, false)) return;
    _from = std::exchange(_to, Read());
}

bool SmoothMotion::IsLeap() const {
    constexpr float Metres = 1, Degrees = 20;
    return glm::distance(_from.position, _to.position) > Metres || AngleBetween(_from.rotation, _to.rotation) > Degrees;
}

Task<> SmoothMotion::Show() {
    while (true) {
        co_await AfterLateUpdates();
        if (!Application::Current().graphics->IsOpen()) continue;
        // Something else moved the object after the update, so both ends go there and nothing is
        // blended.
        if (Read() != _to) _from = _to = Read();
        if (_from == _to || IsLeap()) continue;
        const Clock& clock = Clock::Current();
        const double ahead = (clock.GetTime() - _stepTime) / clock.GetFixedStep();  // of the last step, in steps
        // With 2 steps and half a step passed since, this is (1 + 0.5) / 2 = 0.75.
        const float part = Clamp01(static_cast<float>((_steps - 1 + ahead) / _steps));
        Write({Lerp(_from.position, _to.position, part), Slerp(_from.rotation, _to.rotation, part)});
        const Place seen = Read();
        co_await StartOfFrame();
        // A place that was changed in the meantime is kept.
        if (Read() == seen) Write(_to);
    }
}

}  // namespace engine
