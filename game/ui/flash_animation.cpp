/*
 * Slides a flash sideways, once or in a loop with pauses. Play starts Sweep as a sequence; Stop
 * ends the sequence and its tween and puts the flash back at its start.
 */
#include "game/ui/flash_animation.h"

#include "engine/base/register.h"
#include "engine/tasks/waits.h"
#include "engine/ui/ui_tweens.h"

namespace game {

REGISTER(FlashAnimation)
void FlashAnimation::Describe(Fields<FlashAnimation>& fields) {
    fields("_startX", &FlashAnimation::_startX)("_endX", &FlashAnimation::_endX);
    fields("_startDelay", &FlashAnimation::_startDelay)("_duration", &FlashAnimation::_duration);
    fields("_loopDelay", &FlashAnimation::_loopDelay)("_isAutoPlay", &FlashAnimation::_isAutoPlay);
    fields("_playOnce", &FlashAnimation::_playOnce)("_flash", &FlashAnimation::_flash);
}

void FlashAnimation::OnEnable() {
    if (_isAutoPlay) Play();
}

void FlashAnimation::Play() {
    // A second sweep would move the same flash, so a running one is left alone.
    if (_isPlaying || !IsActiveAndEnabled()) return;
    _isPlaying = true;
    _sweep = StartSequence(Sweep());
}

void FlashAnimation::Stop() {
    _isPlaying = false;
    StopSequence(_sweep);
    _tween.Kill();
    PlaceFlash();
}

void FlashAnimation::PlaceFlash() {
    if (_flash) _flash->SetAnchoredPosition({_startX, _flash->GetAnchoredPosition().y});
}

Task<> FlashAnimation::Sweep() {
    co_await Seconds(_startDelay);
    do {
        PlaceFlash();
        _tween = SlideTo(*_flash, Axis::Horizontal, _endX, _duration).With(Ease::InSine);
        co_await _tween;
        // A _loopDelay of 2 gives a pause of 1.9 seconds. With _playOnce it is waited out too,
        // before Stop.
        co_await Seconds(_loopDelay * 0.95f);
    } while (!_playOnce);
    // Reached only with _playOnce. It clears _isPlaying, so that Play works again.
    Stop();
}

}  // namespace game
