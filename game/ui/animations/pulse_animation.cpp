/*
 * Drives the scale of a widget through one tween slot, _pulseTween. It holds the endless pulse or,
 * in the derived class, first the pop-up that starts the pulse when complete, so Stop ends either
 * phase.
 */
#include "game/ui/animations/pulse_animation.h"

#include "engine/base/register.h"
#include "engine/tween/transform_tweens.h"

namespace game {

REGISTER(PulseAnimation)
REGISTER(PulseWithShowAnimation)

void PulseAnimation::Describe(Fields<PulseAnimation>& fields) {
    FIELDS(_minScale, _maxScale, _duration, _playOnEnamle);
    fields.Call<&PulseAnimation::Play>("Play").Call<&PulseAnimation::Stop>("Stop");
}

void PulseAnimation::OnEnable() {
    if (_playOnEnamle) Play();
}

void PulseAnimation::StartPulse() {
    _pulseTween.Kill();
    GetTransform().SetLocalScale(glm::vec3(_minScale));
    // One way takes _duration, so at 0.6 a full breath lasts 1.2 seconds.
    _pulseTween = ScaleTo(GetTransform(), _maxScale, _duration).With(Ease::InOutSine).BackAndForth().Unscaled();
}

void PulseAnimation::Stop() {
    _pulseTween.Kill();
    // The kill may leave any size in between.
    GetTransform().SetLocalScale(glm::vec3(1));
}

void PulseWithShowAnimation::Describe(Fields<PulseWithShowAnimation>& fields) {
    FIELDS(_appearDuration);
    // Sets the inherited duration under a name that tells it from _appearDuration.
    fields("_pulseDuration", &PulseWithShowAnimation::_duration);
}

void PulseWithShowAnimation::Play() {
    _pulseTween.Kill();
    GetTransform().SetLocalScale(glm::vec3(0));
    _pulseTween =
        ScaleTo(GetTransform(), 1, _appearDuration).With(Ease::OutBack).Unscaled().OnComplete([this] { StartPulse(); });
}

}  // namespace game
