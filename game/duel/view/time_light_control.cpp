/*
 * Plays slow motion after a head shot by driving the clock's scale and fixed step along a curve,
 * with a lightning strike if one is set up. _isSlow tells whether the clock is altered, and
 * _fixedStep holds the value to give back.
 */
#include "game/duel/view/time_light_control.h"

#include "engine/base/clock.h"
#include "engine/base/register.h"
#include "engine/scene/transform.h"
#include "engine/tasks/waits.h"
#include "game/duel/view/scene_singleton.h"
#include "game/presentation/storm/lightning_controller.h"

namespace game::Legacy {

namespace {
constexpr const char* Id = "TimeLightControl";
constexpr float Slowest = 0.0001f;  // time never stands still
}  // namespace

REGISTER(TimeLightControl)
void TimeLightControl::Describe(Fields<TimeLightControl>& fields) {
    FIELDS(_timeCurve, _lightningController, _flashPoint);
}

void TimeLightControl::OnCreate() { BecomeSingleton(*this, Id); }
TimeLightControl* TimeLightControl::Instance() { return FindSingleton<TimeLightControl>(Id); }

void TimeLightControl::HeadShot() {
    // An earlier slow motion ends first. Otherwise the new one would take the slowed step for the usual one.
    StopSequences();
    RestoreTime();
    StartSequence(PlayTime());
    if (_lightningController && _flashPoint) _lightningController->StrikeAt(_flashPoint->GetPosition(), WorldUp);
    EnemyHeadShot = true;
}

Task<> TimeLightControl::PlayTime() {
    Clock& clock = Clock::Current();
    clock.SetTimeScale(1);
    // An empty curve leaves time at its normal scale, with nothing to restore.
    if (_timeCurve.End() <= 0) co_return;
    _isSlow = true;
    _fixedStep = clock.GetFixedStep();
    for (float time = 0; time <= _timeCurve.End();) {
        const float scale = std::max(_timeCurve.At(time), Slowest);
        clock.SetTimeScale(scale);
        // The step shrinks along with time, so physics stays smooth: a step of 0.02 at scale 0.25
        // becomes 0.005.
        clock.SetFixedStep(_fixedStep * scale);
        time += clock.GetDelta();
        co_await NextFrame();
    }
    RestoreTime();
}

void TimeLightControl::RestoreTime() {
    // Until a slow motion has begun, _fixedStep is not the clock's own step and must not be
    // written back.
    if (!std::exchange(_isSlow, false)) return;
    Clock::Current().SetTimeScale(1);
    Clock::Current().SetFixedStep(_fixedStep);
}

}  // namespace game::Legacy
