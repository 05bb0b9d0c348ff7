/*
 * Scales a view up from nothing, keeps it for a while and scales it down again. Each Present is a
 * task that Initialize starts and doesn't wait for, so its steps are spaced by waits and not by
 * callbacks from the tweens. The name view stays for a fixed time, while the video views stay
 * until their player reports the end.
 */
#include "game/screens/cards/views/animated_views.h"

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/waits.h"
#include "engine/tween/transform_tweens.h"
#include "engine/ui/label.h"
#include "engine/ui/video_player.h"
#include "game/core/attributes/common_attributes.h"
#include "game/core/attributes/reference_attributes.h"
#include "game/core/attributes/tags.h"

namespace game {

REGISTER(PoppingView)
void PoppingView::Describe(Fields<PoppingView>& fields) { FIELDS(_animationsTransform, _duration, _backAmount); }

// Tweens left from an earlier show are killed first, as they would go on changing the scale.
// Starting from 0 makes every show look the same, even if the last one was still visible.
void PoppingView::PopIn() const {
    Tween::KillAll(*_animationsTransform);
    _animationsTransform->SetLocalScale(vec3(0));
    ScaleTo(*_animationsTransform, 1, _duration).With(Ease::OutBack, _backAmount);
}

// InBack mirrors the ease of PopIn: the view swells slightly past its size before it shrinks to 0.
void PoppingView::PopOut() const { ScaleTo(*_animationsTransform, 0, _duration).With(Ease::InBack, _backAmount); }

REGISTER(AttributableAnimatedNameView)
void AttributableAnimatedNameView::Describe(Fields<AttributableAnimatedNameView>& fields) {
    FIELDS(_nameText, _showDuration);
}

Task<> AttributableAnimatedNameView::Present(DataRef data) {
    const auto* item = data.As<IAttributable>();
    if (!item) co_return;
    _nameText->SetText(item->GetValue<StaticsTag, NameAttribute>());
    _lastData = data;
    PopIn();
    co_await Seconds(_duration);
    // The first wait covers the pop-in itself. With the default times, PopOut starts 0.35 + 1.5 =
    // 1.85 seconds after PopIn.
    co_await Seconds(_showDuration);
    PopOut();
    _lastData = data;
}

REGISTER(ItemVideoView)
void ItemVideoView::Describe(Fields<ItemVideoView>& fields) { FIELDS(_videoPlayer, _previewSprite); }

Task<> ItemVideoView::Present(DataRef data) {
    constexpr float PreviewSeconds = 0.5f;
    const auto* item = data.As<IAttributable>();
    if (!item) co_return;
    // The picture covers the player while the clip is replaced and prepared, and goes half a
    // second after Play.
    _previewSprite->SetActive(true);
    _videoPlayer->SetClip(GetClip(*item));
    _videoPlayer->Stop();
    _videoPlayer->Clear();
    _videoPlayer->Prepare();
    PopIn();
    // The pop-in also gives the player time to prepare before Play is called.
    co_await Seconds(_duration);

    // The view listens from the start, because a short or missing video ends while the preview is still there.
    bool hasEnded = false;
    // The handler refers to a local of this task. The subscription is declared after hasEnded and
    // so is destroyed before it.
    const Subscription end = _videoPlayer->OnEnded.Subscribe([&hasEnded] { hasEnded = true; });
    _videoPlayer->Play();
    co_await Seconds(PreviewSeconds);
    _previewSprite->SetActive(false);
    if (!hasEnded) co_await Until([&hasEnded] { return hasEnded; });
    PopOut();
    _lastData = data;
}

// The two views differ only in the attribute that their clip comes from.
REGISTER(PlayerVideoView)
REGISTER(EnemyVideoView)

VideoClip* PlayerVideoView::GetClip(const IAttributable& item) const {
    return item.GetValue<StaticsTag, VideoAttribute>().Get();
}

VideoClip* EnemyVideoView::GetClip(const IAttributable& item) const {
    return item.GetValue<StaticsTag, EnemyVideoAttribute>().Get();
}

}  // namespace game
