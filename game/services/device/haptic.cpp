/*
 * Counts pulses by kind while haptics are enabled, and limits how often hits count.
 */
#include "game/services/device/haptic.h"

#include "engine/application.h"
#include "engine/base/clock.h"
#include "engine/base/register.h"
#include "engine/scene/container.h"

namespace game {

REGISTER(Haptic)

Haptic& Haptic::Current() { return Application::Current().container->GetOrRegister<Haptic>(); }

void Haptic::Play(Impact impact) {
    if (_hapticEnabled) ++_counts[static_cast<size_t>(impact)];
}

void Haptic::PlayOnce(Impact impact, double& nextTime) {
    constexpr double HitLockSeconds = 0.3;
    const double now = Clock::Current().GetUnscaledTime();
    if (!_hapticEnabled || now < nextTime) return;
    // A hit at 10.0 blocks until 10.3. One at 10.2 is dropped and doesn't extend the block.
    nextTime = now + HitLockSeconds;
    Play(impact);
}

}  // namespace game
