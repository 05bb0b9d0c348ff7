/*
 * Runs one coroutine that slides the shine across, pauses and repeats, until it is stopped,
 * disabled or has played once. _isPlaying keeps a second sweep from starting beside it.
 */
#include "game/ui/animations/flash_animation.h"

#include "engine/base/register.h"
#include "engine/tasks/waits.h"
#include "engine/ui/ui_tweens.h"

namespace game {

REGISTER(FlashAnimation)
void FlashAnimation::Describe(Fields<FlashAnimation>& fields) {
    FIELDS(_startX, _endX, _startDelay, _duration, _loopDelay, _isAutoPlay, _playOnce, _flash);
    fields.Call<&FlashAnimation::Play>("Play").Call<&FlashAnimation::Stop>("Stop");
}

void FlashAnimation::OnEnable() {
    if (_isAutoPlay) Play();
}

void FlashAnimation::Play() {
    if (_isPlaying) return;
    _isPlaying = true;
    // Stop has cancelled the old source, so each run needs a new one.
    _tokenSource = CancelSource();
    Sweep(_tokenSource.GetToken()).Forget();
}

void FlashAnimation::Stop() {
    _tokenSource.Cancel();
    _tween.Kill();
    PlaceFlash();
    _isPlaying = false;
}

void FlashAnimation::PlaceFlash() {
    if (_flash) _flash->SetAnchoredPosition({_startX, _flash->GetAnchoredPosition().y});
}

Task<> FlashAnimation::Sweep(CancelToken token) {
    co_await Seconds(_startDelay, token);
    while (IsActiveAndEnabled()) {
        PlaceFlash();
        _tween = SlideTo(*_flash, Axis::Horizontal, _endX, _duration).With(Ease::InSine);
        co_await _tween.Wait(token);
        // With a _loopDelay of 2 the pause lasts 1.9 seconds.
        co_await Seconds(_loopDelay * 0.95f, token);
        if (_playOnce) break;
    }
    // Resets the shine and _isPlaying, so that Play works again.
    Stop();
}

}  // namespace game
