/*
 * Shows an animated template as a child of the player's object. Prepare instantiates the clip's
 * object inactive, and each update while playing advances the time, samples the animation there
 * and fits the picture to the rectangle. SetClip destroys that picture, so the next Play builds a
 * new one. The count in _endings rises at each end and each Stop, which is how waiting tasks learn
 * of either.
 */
#include "engine/ui/video_player.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/clip.h"
#include "engine/animation/clip_player.h"
#include "engine/base/clock.h"
#include "engine/base/json.h"
#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/waits.h"
#include "engine/ui/rect_transform.h"

namespace engine {

REGISTER(VideoClip)
void VideoClip::Describe(Fields<VideoClip>& fields) { fields("animation", &VideoClip::_animation); }

// GetLength and OnUpdate rely on this check: the time wraps by fmod, which gives NaN for a length
// of 0.
void VideoClip::AfterRead() {
    if (!_animation || _animation->length <= 0) throw FormatError("a video needs an animation with a length");
}

float VideoClip::GetLength() const { return _animation->length; }

REGISTER(VideoPlayer)
void VideoPlayer::Describe(Fields<VideoPlayer>& fields) {
    fields("clip", &VideoPlayer::_clip);
    FIELDS(loops);
    fields("covers", &VideoPlayer::_covers);
    fields("playsAtOnce", &VideoPlayer::_playsAtOnce);
}

void VideoPlayer::OnEnable() {
    if (_playsAtOnce) Play();
}

void VideoPlayer::SetClip(VideoClip* clip) {
    if (clip == _clip.Get()) return;
    Stop();
    Clear();
    if (_picture) _picture->GetObject().Destroy();
    _picture = nullptr;
    _isPrepared = false;
    _clip = clip;
}

void VideoPlayer::Prepare() {
    // The flag is set even without a clip; Play then finds no picture and ends at once. SetClip
    // clears it again.
    if (std::exchange(_isPrepared, true) || !_clip) return;
    _picture = &SceneObject::InstantiateInactive(_clip->GetObject(), &GetObject()).AddComponent<ClipPlayer>();
}

void VideoPlayer::Play() {
    Prepare();
    if (!_picture) return End();
    if (_time >= _clip->GetLength()) _time = 0;
    _isPlaying = true;
    Show();
}

void VideoPlayer::Stop() {
    _isPlaying = false;
    _time = 0;
    ++_endings;
}

void VideoPlayer::Clear() {
    if (_picture) _picture->GetObject().SetActive(false);
}

void VideoPlayer::SetTime(float seconds) { _time = _clip ? std::clamp(seconds, 0.f, _clip->GetLength()) : 0; }

Task<> VideoPlayer::WaitForEnd(Ref<VideoPlayer> player) {
    if (!player->_isPlaying) co_return;
    // A change of the count is what matters, not _isPlaying: a looping video plays on past its
    // end, and a Stop followed at once by Play would go unnoticed.
    co_await Until([player, endings = player->_endings] { return !player || player->_endings != endings; });
}

void VideoPlayer::OnUpdate() {
    if (!_isPlaying) return;
    const float length = _clip->GetLength();
    _time += Clock::Current().GetDelta();
    const bool hasEnded = _time >= length;
    if (hasEnded) {
        // With a length of 1.5, a time of 1.6 wraps to 0.1 in a loop, so the overshoot is kept.
        // Otherwise it rests at 1.5, from where Play starts over.
        _time = loops ? std::fmod(_time, length) : length;
        _isPlaying = loops;
    }
    Show();
    if (hasEnded) End();
}

void VideoPlayer::Show() {
    _picture->Sample(_time, _clip->GetAnimation());
    const auto* screen = Cast<RectTransform>(&GetTransform());
    auto* film = Cast<RectTransform>(&_picture->GetTransform());
    if (screen && film) {
        // A screen of 400 x 200 and a film of 200 x 200 give the ratios 2 and 1: scale 2 covers,
        // scale 1 fits. The lower bound of 1 keeps an empty film from dividing by zero.
        const glm::vec2 ratio = screen->GetSize() / glm::max(film->GetSize(), 1.f);
        const float scale = _covers ? std::max(ratio.x, ratio.y) : std::min(ratio.x, ratio.y);
        film->SetLocalScale({scale, scale, 1});
    }
    // Comes after sampling and scaling, so that the picture never appears in an old pose.
    _picture->GetObject().SetActive(true);
}

void VideoPlayer::End() {
    ++_endings;
    OnEnded.Raise();
}

}  // namespace engine
