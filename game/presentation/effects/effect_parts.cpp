/*
 * Fades a decal along with a particle effect, lets callers await a particle effect's duration, and
 * keeps a transform turned the way a camera looks. The three components share no state.
 */
#include "game/presentation/effects/effect_parts.h"

#include "engine/base/register.h"
#include "engine/base/scope_guard.h"
#include "engine/particles/particle_effect.h"
#include "engine/render/camera.h"
#include "engine/render/decal.h"
#include "engine/tasks/waits.h"
#include "game/services/scene_data/data_manager.h"

namespace game {
REGISTER(DecalFadeOut)
REGISTER(AwaitableParticleSystem)
REGISTER(CameraLooker)

void DecalFadeOut::Describe(Fields<DecalFadeOut>& fields) { FIELDS(_decal, _particle, _startFadeTime); }

void DecalFadeOut::OnUpdate() {
    const float progress = InverseLerp(0, _particle->duration, _particle->GetTime());
    // The bounds run backwards: with a start of 0.6, a progress of 0.6 gives a fade of 1, 0.8
    // gives 0.5 and 1 gives 0.
    _decal->fade = InverseLerp(1, _startFadeTime, progress);
}

// ---- AwaitableParticleSystem

void AwaitableParticleSystem::Describe(Fields<AwaitableParticleSystem>& fields) {
    FIELDS(_particleSystem, _stopOnEnable);
}

void AwaitableParticleSystem::OnEnable() {
    if (_stopOnEnable) _particleSystem->Stop();
}

Task<bool> AwaitableParticleSystem::TryPlayOnce() {
    if (_isPlaying) co_return false;
    _isPlaying = true;
    // The guard also clears the flag when the coroutine is destroyed during the wait; otherwise
    // later calls would keep returning false.
    const ScopeGuard done([this] { _isPlaying = false; });
    _particleSystem->Play();
    co_await Seconds(_particleSystem->duration);
    co_return true;
}

// A refused round ends the series, even after earlier rounds have played. With 0 or fewer times it
// returns true and plays nothing.
Task<bool> AwaitableParticleSystem::TryPlay(int times) {
    for (int i = 0; i < times; ++i)
        if (!co_await TryPlayOnce()) co_return false;
    co_return true;
}

// ---- CameraLooker

void CameraLooker::Describe(Fields<CameraLooker>& fields) { FIELDS(_cameraKey, _transform); }

void CameraLooker::Construct(DataManager& dataManager) {
    const auto handler = [this](Camera* camera) { OnCameraChangedHandler(camera); };
    OnCameraChangedHandler(dataManager.GetData<Camera>(_cameraKey, handler, _onCameraChanged));
}

void CameraLooker::OnCameraChangedHandler(const Camera* camera) {
    _cameraTransform = camera ? &camera->GetTransform() : nullptr;
}

void CameraLooker::OnLateUpdate() {
    // The target is a point ahead of the object itself, not the camera, so the object looks
    // parallel to the camera wherever it stands.
    if (_cameraTransform) _transform->LookAt(_transform->GetPosition() + _cameraTransform->GetForward());
}

}  // namespace game
