#pragma once
#include <functional>
#include <vector>

#include "engine/base/map.h"
#include "engine/space/rotation.h"
#include "engine/tasks/task.h"
#include "engine/tween/tween.h"
#include "game/core/ids/uid.h"
#include "game/ui/previews/object_preview_container.h"

namespace game {

class ItemsConfig;

// The carousel holds one ready-made object for each item, and shows a list of them one at a time. An id without an
// object keeps its place in the list and shows nothing.
class PreviewCarouselContainer : public ObjectPreviewContainer {
    REFLECTED(PreviewCarouselContainer, ObjectPreviewContainer)
    static void Describe(Fields<PreviewCarouselContainer>& fields);

public:
    // The usual time of a slide. Whatever tells about the shown item changes this long after a slide has begun.
    static constexpr float SlideSeconds = 0.8f;

    // Shows the first item of a new list. With animations it rises and spins, and onComplete is called when it has
    // arrived; without them onComplete is never called.
    void SpawnAll(const std::vector<int32_t>& itemIds, bool withAnimations, std::function<void()> onComplete);
    // Slides to another item of the list.
    void UpdateVisible(int index);
    // The same, but an index outside the list is ignored.
    void SwitchTo(int index);

    void StartLevitation(Transform& transform);
    void StopLevitation() { _levitationTween.Kill(); }

protected:
    void OnCreate() override;
    void OnDisable() override;

private:
    Transform* GetSpawned(int index) const;
    void Enter(Transform& object, std::function<void()> onComplete);
    Task<> MoveToIndex(int index, CancelToken token);
    void StopObjects();

    Map<UIDRef<ItemsConfig>, Ref<SceneObject>> _previewObjects;
    Ref<Transform> _startPositions;  // where the entrance ends
    float _moveDuration = SlideSeconds;
    float _offsetX = -3;  // An incoming object starts at this local x; an outgoing one leaves opposite.
    float _levitationAmplitude = 0.15f;
    float _levitationSpeed = 1.2f;  // seconds of one swing up or down
    float _upHeight = 1;            // how far below its end the entrance starts
    float _duration = 1.5f;         // seconds of the entrance
    int _rotations = 2;             // full turns during the entrance

    std::vector<Ref<SceneObject>> _spawnedObjects;
    int _currentIndex = -1;
    Tween _levitationTween;
    Tween _entrance;
    CancelSource _cts;  // of the latest slide
    vec3 _startPosition{0};
    quat _startRotation{1, 0, 0, 0};  // below the spawn point, which a rotator may have turned when the entrance ends
};

}  // namespace game
