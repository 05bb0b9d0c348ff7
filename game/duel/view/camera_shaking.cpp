#include "game/duel/view/camera_shaking.h"

#include "engine/base/clock.h"
#include "engine/base/register.h"
#include "engine/scene/transform.h"
#include "engine/space/rotation.h"
#include "game/duel/view/scene_singleton.h"
#include "game/walls/match/wall_impact_fx.h"

namespace game::Legacy {

namespace {
constexpr const char* Id = "CameraShaking";
}

REGISTER(CameraShaking)
void CameraShaking::Preset::Describe(Fields<Preset>& fields) { FIELDS(degrees, seconds, speed); }
void CameraShaking::Describe(Fields<CameraShaking>& fields) { fields("presets", &CameraShaking::_presets); }

void CameraShaking::OnCreate() {
    BecomeSingleton(*this, Id);
    WhileAlive(WallImpactFX::OnHeavyHit().Subscribe([] { Shake(1); }));
}

CameraShaking* CameraShaking::Instance() { return FindSingleton<CameraShaking>(Id); }

void CameraShaking::Shake(int index) {
    CameraShaking* shaking = Instance();
    if (!shaking) return;
    shaking->_running = shaking->_presets.at(index);
    shaking->_time = 0;
}

void CameraShaking::OnUpdate() {
    if (_time >= _running.seconds) return;
    _time += Clock::Current().GetDelta();
    const float left = _time >= _running.seconds ? 0 : 1 - _time / _running.seconds;
    const auto swing = [&](float line) { return (GradientNoise(_time * _running.speed + 0.5f, line) - 0.5f) * 2; };
    GetTransform().SetLocalRotation(
        Euler(vec3(swing(0.3f), swing(1.7f), swing(3.1f)) * (_running.degrees * left * left)));
}

}  // namespace game::Legacy
