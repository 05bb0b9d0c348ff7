/*
 * Answers one impact on a block wall with a sound, a visual effect and a vibration. PlayImpact is
 * the entry and passes the impact to WallSounds, SpawnImpact and Feedback, which decide separately
 * what to do with it. The effect is spawned in a task that outlives the call, and the feedback is
 * limited by a time that both walls share.
 */
#include "game/walls/match/wall_impact_fx.h"

#include "engine/application.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/scene/container.h"
#include "engine/scene/transform.h"
#include "engine/space/rotation.h"
#include "game/presentation/effects/vfx_factory.h"
#include "game/services/device/haptic.h"
#include "game/walls/match/wall_sounds.h"

namespace game {

namespace {
// Both lists are indexed by the material.
constexpr std::string_view HitKeys[] = {"Wall Hit Wood", "Wall Hit Brick", "Wall Hit Metall"};
constexpr std::string_view HoleKeys[] = {"Wall Hole Wood", "Wall Hole Brick", "Wall Hole Metall"};
}  // namespace

REGISTER(WallImpactFX)

WallImpactFX& WallImpactFX::Current() { return Application::Current().container->GetOrRegister<WallImpactFX>(); }

void WallImpactFX::Preload() {
    VFXFactory* factory = Factory();
    if (!factory) return;
    for (const std::string_view id : HitKeys) factory->PreloadVfx(id);
    for (const std::string_view id : HoleKeys) factory->PreloadVfx(id);
}

void WallImpactFX::PlayImpact(const vec3& point, WallMaterial material, WallWeapon weapon, int32_t brokenCount,
                              bool playerWall) {
    WallImpactFX& effects = Current();
    WallSounds::Impact(material, weapon, brokenCount);
    if (effects._factory) effects.SpawnImpact(material, brokenCount > 0, point).Forget();
    effects.Feedback(weapon, brokenCount, playerWall);
}

// The point is taken by value because the task may go on after PlayImpact has returned. Materials
// above 2 use the metal entries. Nobody awaits this task, so a failed spawn is caught and logged
// here.
Task<> WallImpactFX::SpawnImpact(WallMaterial material, bool hole, vec3 point) {
    const std::string_view id = (hole ? HoleKeys : HitKeys)[std::min(static_cast<int>(material), 2)];
    try {
        if (VFXInstance* effect = co_await _factory->SpawnVFX(id, point))
            effect->GetTransform().SetRotation(NoRotation);
    } catch (const std::exception& error) {
        Log::Warning("[Wall] VFX '" + std::string(id) + "' failed to spawn: " + error.what());
    }
}

void WallImpactFX::Feedback(WallWeapon weapon, int32_t broken, bool playerWall) {
    constexpr double Interval = 0.25;
    const double now = Clock::Current().GetUnscaledTime();
    // At most one feedback per quarter second: after one at 10.0 s, a hit at 10.1 s is dropped and
    // one at 10.3 s counts. Hits that break nothing in the opponent's wall leave the time as it
    // is.
    if (now - _lastShakeTime < Interval || (!playerWall && broken <= 0)) return;
    _lastShakeTime = now;

    if (!playerWall) {
        Haptic::CollectHaptic();
    } else if (weapon == WallWeapon::Rocket || broken > 1) {
        _onHeavyHit.Raise();
        Haptic::HitHead();
    } else if (broken == 1) {
        Haptic::Hit();
    }
}

}  // namespace game
