/*
 * Plays the effects of one medal: a spin with particles and sound, a flash with sound, a change of
 * material and a camera zoom. No method waits for its effect to finish, so the caller sets the
 * order and the timing.
 */
#include "game/screens/leagues/league_medal_controller.h"

#include "engine/base/register.h"
#include "game/core/attributes/reference_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/presentation/audio/audio_manager.h"

namespace game {

REGISTER(LeagueMedalController)
void LeagueMedalController::Describe(Fields<LeagueMedalController>& fields) {
    FIELDS(_medalAnimator, _meshRenderer, _changeParticleSystem, _camera, _flashAnimation, _spinSound, _flashSound);
}

void LeagueMedalController::PlaySpin() {
    _medalAnimator->SetTrigger("Spin");
    _changeParticleSystem->Play();
    Legacy::AudioManager::Play(_spinSound);
}

void LeagueMedalController::SetMaterial(const LeagueData& league) {
    _meshRenderer->SetSharedMaterial(league.GetValue<StaticsTag, MaterialAttribute>().Get());
}

void LeagueMedalController::CameraFOV(float degrees, float seconds) {
    // A zoom still under way would go on writing the field of view over the new value, so it ends
    // first, even when the new value is set at once.
    _zoom.Kill();
    if (seconds > 0)
        _zoom = Tween::To(*_camera, &Camera::fieldOfView, degrees, seconds);
    else
        _camera->fieldOfView = degrees;
}

void LeagueMedalController::Blick() {
    _flashAnimation->Play();
    Legacy::AudioManager::Play(_flashSound);
}

}  // namespace game
