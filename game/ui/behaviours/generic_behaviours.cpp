/*
 * Carries out the ready-made steps on the scene objects, labels, images and players that their
 * templates name. A step that acts at once does its work in Finish. A step that takes time starts
 * it in Run and puts the end state in Finish, so the end state doesn't depend on how far Run came.
 * PlayAudioBehaviour and ButtonStateBehaviour replace Execute itself, and the latter passes the
 * call on to lists of further steps.
 */
#include "game/ui/behaviours/generic_behaviours.h"

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/waits.h"
#include "engine/ui/ui_tweens.h"
#include "game/presentation/audio/audio_manager.h"
#include "game/services/touch/interactable.h"

namespace game {

REGISTER(EnableDisableElementBehaviour)
REGISTER(SetImagesColorBehaviour)
REGISTER(SetTextsColorBehaviour)
REGISTER(SetImagesSpriteBehaviour)
REGISTER(SetTextsValueBehaviour)
REGISTER(TransformScaleBehaviour)
REGISTER(FadeBehaviour)
REGISTER(TransformScaleOverTimeBehaviour)
REGISTER(PlayAnimationBehaviour)
REGISTER(PlayVFXBehaviour)
REGISTER(PlayAudioBehaviour)
REGISTER(WaitButonClickBehaviour)
REGISTER(ButtonStateBehaviour)

// ---- at once

void EnableDisableElementBehaviour::Describe(Fields<EnableDisableElementBehaviour>& fields) {
    FIELDS(_enableElements, _disableElements);
}
// Switches on before it switches off, so an element that stands in both lists ends inactive.
void EnableDisableElementBehaviour::Finish() {
    for (const auto& element : _enableElements) element->SetActive(true);
    for (const auto& element : _disableElements) element->SetActive(false);
}

void SetImagesColorBehaviour::Describe(Fields<SetImagesColorBehaviour>& fields) { FIELDS(_imagesColor); }
void SetImagesColorBehaviour::Finish() {
    for (const auto& [image, color] : _imagesColor) image->SetColor(color);
}

void SetTextsColorBehaviour::Describe(Fields<SetTextsColorBehaviour>& fields) { FIELDS(_textsColor); }
void SetTextsColorBehaviour::Finish() {
    for (const auto& [text, color] : _textsColor) text->SetColor(color);
}

void SetImagesSpriteBehaviour::Describe(Fields<SetImagesSpriteBehaviour>& fields) { FIELDS(_imagesSprite); }
void SetImagesSpriteBehaviour::Finish() {
    for (const auto& [image, sprite] : _imagesSprite) image->SetSprite(sprite.Get());
}

void SetTextsValueBehaviour::Describe(Fields<SetTextsValueBehaviour>& fields) { FIELDS(_textsValue); }
void SetTextsValueBehaviour::Finish() {
    for (const auto& [text, value] : _textsValue) text->SetText(value);
}

void TransformScaleBehaviour::Describe(Fields<TransformScaleBehaviour>& fields) { FIELDS(_rect, _scale); }
void TransformScaleBehaviour::Finish() { _rect->SetLocalScale(_scale); }

// ---- FadeBehaviour

void FadeBehaviour::Describe(Fields<FadeBehaviour>& fields) {
    FIELDS(_alphaGroup, _startAlfa, _endAlfa, _duration, _isPauseTween, _dontWaitCompletion);
}
// With the default fields the alpha jumps to 0 and goes to 1 in 0.25 s. With _isPauseTween there
// is no jump, and the fade starts from the present alpha.
Task<> FadeBehaviour::Run(CancelToken token) {
    if (!_isPauseTween) _alphaGroup->SetAlpha(_startAlfa);
    // An earlier fade of this step has to end before the next begins, or two tweens would write
    // the same alpha.
    _tween.Kill();
    // The local copy keeps the wait below on this run's tween, even if a later run puts another
    // one into _tween.
    const Tween tween = _tween = FadeTo(*_alphaGroup, _endAlfa, _duration);
    if (!_dontWaitCompletion) co_await tween.Wait(token);
}
// Kills the tween before setting the alpha, since a live tween could overwrite the end value.
void FadeBehaviour::Finish() {
    _tween.Kill();
    if (!_isPauseTween) _alphaGroup->SetAlpha(_endAlfa);
}

// ---- TransformScaleOverTimeBehaviour

void TransformScaleOverTimeBehaviour::Describe(Fields<TransformScaleOverTimeBehaviour>& fields) {
    FIELDS(_rect, _startScale, _endScale, _ease, _duration);
}
Task<> TransformScaleOverTimeBehaviour::Run(CancelToken token) {
    _rect->SetLocalScale(_startScale);
    _tween.Kill();
    const Tween tween = _tween = ScaleTo(*_rect, _endScale, _duration).With(_ease);
    co_await tween.Wait(token);
}
// Has no counterpart to _isPauseTween: wherever the tween stands, the scale jumps to _endScale.
void TransformScaleOverTimeBehaviour::Finish() {
    _tween.Kill();
    _rect->SetLocalScale(_endScale);
}

// ---- PlayAnimationBehaviour

void PlayAnimationBehaviour::Describe(Fields<PlayAnimationBehaviour>& fields) { FIELDS(_animation, _isWaitEnd); }
void PlayAnimationBehaviour::Initialize(DataRef data) {
    Behaviour::Initialize(data);
    // Stopping comes first, so that a clip still playing from an earlier run doesn't move on from
    // the pose sampled next.
    _animation->Stop();
    _animation->Sample(0);
}
Task<> PlayAnimationBehaviour::Run(CancelToken token) {
    _animation->Play();
    // The condition has its own copy of the reference and also ends the wait when that is empty,
    // because a player that is gone would never report its end.
    if (_isWaitEnd) co_await Until([player = _animation] { return !player || !player->IsPlaying(); }, token);
}
void PlayAnimationBehaviour::Finish() { _animation->SampleEnd(); }

// ---- PlayVFXBehaviour

void PlayVFXBehaviour::Describe(Fields<PlayVFXBehaviour>& fields) { FIELDS(_particle, _isWaitEnd); }
void PlayVFXBehaviour::Initialize(DataRef data) {
    Behaviour::Initialize(data);
    _particle->Stop();
}
Task<> PlayVFXBehaviour::Run(CancelToken token) {
    _particle->Play();
    if (_isWaitEnd) co_await Until([effect = _particle] { return !effect || !effect->IsPlaying(); }, token);
}
void PlayVFXBehaviour::Finish() { _particle->Stop(); }

// ---- PlayAudioBehaviour

void PlayAudioBehaviour::Describe(Fields<PlayAudioBehaviour>& fields) { FIELDS(_spawnItem); }
// The sound is started directly in Execute, and Interrupt is empty, so an interruption neither
// plays the sound nor cuts it short.
Task<> PlayAudioBehaviour::Execute() {
    Legacy::AudioManager::Play(_spawnItem);
    return {};
}

// ---- WaitButonClickBehaviour

void WaitButonClickBehaviour::Describe(Fields<WaitButonClickBehaviour>& fields) { FIELDS(_button); }
Task<> WaitButonClickBehaviour::Run(CancelToken token) {
    bool isClicked = false;
    // Both lambdas refer to isClicked, which lives in the coroutine's frame across the wait. The
    // subscription is declared after the flag and so is destroyed before it. Clicks from before
    // this line don't count.
    const Subscription onClick = _button->OnPointerClick.Subscribe([&isClicked] { isClicked = true; });
    co_await Until([&isClicked] { return isClicked; }, token);
}

// ---- ButtonStateBehaviour

void ButtonStateBehaviour::Describe(Fields<ButtonStateBehaviour>& fields) {
    FIELDS(_defaultStateBehaviours, _pressedStateBehaviours);
}
void ButtonStateBehaviour::Construct(Container& container) {
    Inject(_defaultStateBehaviours, container);
    Inject(_pressedStateBehaviours, container);
}
void ButtonStateBehaviour::Initialize(DataRef data) {
    game::Initialize(_defaultStateBehaviours, data);
    game::Initialize(_pressedStateBehaviours, data);
}
Task<> ButtonStateBehaviour::Execute() { return Start(_defaultStateBehaviours); }
Task<> ButtonStateBehaviour::ExecutePressed() { return Start(_pressedStateBehaviours); }
// Prepares the steps anew on each start, which for instance takes a PlayAnimationBehaviour back to
// its first pose. Then it starts them without awaiting any: two steps of 0.25 s take about 0.25 s
// together, not 0.5 s. The returned task therefore says nothing about their end.
Task<> ButtonStateBehaviour::Start(const Behaviours& steps) {
    game::Initialize(steps, nullptr);
    for (const auto& step : steps) step->Execute().Forget();
    return {};
}

}  // namespace game
