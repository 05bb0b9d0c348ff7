/*
 * Shows one of several prepared objects at a time by moving its transform with tweens. SpawnAll
 * turns ids into _spawnedObjects and brings in the first, directly or through Enter; UpdateVisible
 * runs MoveToIndex, which slides the current object out and another in. Both paths end in
 * StartLevitation, the idle motion. Tweens that change the same transform would fight each other,
 * so the running ones are killed before new ones start. Objects that leave are hidden, not
 * destroyed.
 */
#include "game/screens/cards/previews/preview_carousel_container.h"

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/tween/transform_tweens.h"
#include "game/items/items_config.h"

namespace game {
namespace {
constexpr float BounceScale = 1.1f, BounceSeconds = 0.15f;
constexpr int AxisX = 0, AxisY = 1;

// Changes one coordinate of the local position, whatever the game's time scale.
Tween Glide(Transform& transform, int axis, float end, float seconds) {
    const auto get = [axis](Transform& moved) { return moved.GetLocalPosition()[axis]; };
    const auto set = [axis](Transform& moved, float value) {
        // The position is read afresh at each step, so the other two coordinates stay as they are;
        // an outgoing object keeps the height at which its levitation stopped.
        vec3 position = moved.GetLocalPosition();
        position[axis] = value;
        moved.SetLocalPosition(position);
    };
    return Tween::To(transform, get, set, end, seconds).With(Ease::InOutSine).Unscaled();
}
}  // namespace

REGISTER(PreviewCarouselContainer)
void PreviewCarouselContainer::Describe(Fields<PreviewCarouselContainer>& fields) {
    FIELDS(_previewObjects, _startPositions, _moveDuration, _offsetX, _levitationAmplitude, _levitationSpeed);
    FIELDS(_upHeight, _duration, _rotations);
}

void PreviewCarouselContainer::OnCreate() {
    ObjectPreviewContainer::OnCreate();
    _startPosition = _startPositions->GetPosition();
    // The spawn point's rotation is taken out: with 30 degrees there and 90 at the end position,
    // both about the same axis, the object gets 60 of its own.
    _startRotation = glm::inverse(SpawnPoint().GetRotation()) * _startPositions->GetRotation();
}

void PreviewCarouselContainer::OnDisable() {
    _cts.Cancel();
    StopObjects();
    _spawnedObjects.clear();
    ObjectPreviewContainer::OnDisable();
}

// The objects are used again, so an entrance that is cut short must not leave one small or turned.
void PreviewCarouselContainer::StopObjects() {
    _entrance.Kill();
    for (const Ref<SceneObject>& object : _spawnedObjects) {
        if (!object) continue;
        Transform& transform = object->GetTransform();
        Tween::KillAll(transform);
        transform.SetLocalScale(vec3(1));
        transform.SetLocalRotation(NoRotation);  // A rotator may have turned the parent.
    }
}

Transform* PreviewCarouselContainer::GetSpawned(int index) const {
    if (index < 0 || index >= std::ssize(_spawnedObjects) || !_spawnedObjects[index]) return nullptr;
    return &_spawnedObjects[index]->GetTransform();
}

void PreviewCarouselContainer::SpawnAll(const std::vector<int32_t>& itemIds, bool withAnimations,
                                        std::function<void()> onComplete) {
    // Otherwise a slide of the old list could finish later, hide an object of the new one and
    // overwrite _currentIndex.
    _cts.Cancel();
    StopObjects();
    _spawnedObjects.clear();
    for (const auto& [id, object] : _previewObjects) object->SetActive(false);
    for (const int32_t id : itemIds) {
        // Ids 7, 8 and 9 without an object for 8 give object, null, object, so index 2 still means
        // 9.
        const Ref<SceneObject>* object = _previewObjects.Find(id);
        _spawnedObjects.push_back(object ? *object : nullptr);
    }

    _currentIndex = 0;
    Transform* first = GetSpawned(0);
    // Nothing enters then, and onComplete isn't called.
    if (!first) return;
    first->SetLocalPosition(vec3(0));
    first->GetObject().SetActive(true);
    if (withAnimations)
        Enter(*first, std::move(onComplete));
    else
        StartLevitation(*first);
}

void PreviewCarouselContainer::Enter(Transform& object, std::function<void()> onComplete) {
    Tween::KillAll(object);
    object.SetPosition(_startPosition - vec3(0, _upHeight, 0));
    object.SetLocalScale(vec3(0));

    // The angles are interpolated, not the quaternions, because two full turns end in the same
    // orientation as none. From 0 with two rotations, t = 0.25 gives 180 degrees.
    const auto turn = [from = object.GetLocalEulerAngles(), to = vec3(0, _rotations * 360, 0)](const quat&, float t) {
        return Euler(Interpolate(from, to, t));
    };
    const auto arrive = [this, &object, onComplete = std::move(onComplete)] {
        object.SetPosition(_startPosition);
        object.SetLocalRotation(_startRotation);
        // The bounce is made first, so that a caller who closes the preview in onComplete stops it too.
        _entrance = TweenSequence(*this)
                        .Append(ScaleTo(object, BounceScale, BounceSeconds).With(Ease::OutQuad))
                        .Append(ScaleTo(object, 1, BounceSeconds).With(Ease::InQuad))
                        .OnComplete([this, &object] { StartLevitation(object); });
        if (onComplete) onComplete();
    };
    _entrance =
        TweenSequence(*this)
            .Append(MoveTo(object, _startPosition, _duration).With(Ease::InQuad))
            .Join(Tween::Along(object, &Transform::GetLocalRotation, &Transform::SetLocalRotation, turn, _duration)
                      .With(Ease::OutQuad))
            .Join(ScaleTo(object, 1, _duration).With(Ease::InQuad))
            .OnComplete(arrive);
}

void PreviewCarouselContainer::StartLevitation(Transform& transform) {
    _levitationTween.Kill();
    // The swing is measured from the present height, so the object has to be at its resting height
    // by now; started in mid-swing, it would float higher than before.
    _levitationTween =
        Glide(transform, AxisY, transform.GetLocalPosition().y + _levitationAmplitude, _levitationSpeed).BackAndForth();
}

void PreviewCarouselContainer::UpdateVisible(int index) {
    _cts = CancelSource();
    MoveToIndex(index, _cts.GetToken()).Forget();
}

void PreviewCarouselContainer::SwitchTo(int index) {
    // UpdateVisible lets such an index through: the current object would leave and nothing would
    // come in.
    if (index >= 0 && index < std::ssize(_spawnedObjects)) UpdateVisible(index);
}

Task<> PreviewCarouselContainer::MoveToIndex(int index, CancelToken token) {
    StopLevitation();
    const Ref<Transform> incoming = GetSpawned(index);
    // An object that follows itself only comes in again.
    const Ref<Transform> outgoing = GetSpawned(_currentIndex) == incoming.Get() ? nullptr : GetSpawned(_currentIndex);
    for (const Ref<Transform>& object : {outgoing, incoming}) {
        if (!object) continue;
        object->GetObject().SetActive(true);
        Tween::KillAll(*object);
    }

    Tween leave, come;
    // With _offsetX at -3, the outgoing object goes to 3 while the incoming one comes from -3 to
    // 0.
    if (outgoing) leave = Glide(*outgoing, AxisX, -_offsetX, _moveDuration);
    if (incoming) {
        incoming->SetLocalPosition({_offsetX, 0, 0});
        come = Glide(*incoming, AxisX, 0, _moveDuration);
    }
    // Both tweens have been running since they were made, so waiting for one after the other takes
    // one duration, not two.
    co_await leave.Wait(token);
    co_await come.Wait(token);
    // After a cancel, SpawnAll or OnDisable has taken over the objects, so nothing below may touch
    // them.
    if (token.IsCancelled()) co_return;

    if (outgoing) outgoing->GetObject().SetActive(false);
    _currentIndex = index;
    if (incoming) StartLevitation(*incoming);
}

}  // namespace game
