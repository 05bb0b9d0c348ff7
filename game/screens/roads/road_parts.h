#pragma once
// What the arena road and the level road have in common.
#include <vector>

#include "engine/base/type.h"
#include "game/names.h"

namespace engine {
class ClipPlayer;
class RectTransform;
class SceneObject;
class ScrollView;
class Sprite;
class Transform;
}  // namespace engine

namespace game {

class Button;
class DataManager;
class IAttributable;

// One step of the effect with which a place on a road is reached.
struct UpgradeGroup {
    std::vector<Ref<SceneObject>> CompleteImages;
    std::vector<Ref<ClipPlayer>> CompleteAnimations;  // Each ends in the pose in which it rests.
    float Dalay = 0;                                  // The seconds to wait after this step has started.

    static void Describe(Fields<UpgradeGroup>& fields);

    void Play() const;
    // Takes back what Play has left, so that a pooled view begins clean.
    void Reset() const;
};

namespace Road {

// While a view follows its marker, it moves by this part of the distance in each frame.
inline constexpr float FollowShare = 0.08f;

// While the marker moves, the player can neither scroll nor leave.
void Lock(ScrollView& scroll, Button& exit);
// Gives the list its inertia and its elastic edges back.
void Loosen(ScrollView& scroll);
// Lets the player scroll and leave again. It passes over what has been destroyed.
void Unlock(const Ref<ScrollView>& scroll, const Ref<Button>& exit);
// Returns how far the middle of the viewport lies above the target, in the units of the content.
float GetWayToCenter(const ScrollView& scroll, const Transform& target);

void SetActive(const std::vector<Ref<SceneObject>>& objects, bool isActive);
// Makes the object the last of its siblings. A pooled view that comes back to its parent keeps its old place otherwise.
void MoveToEnd(SceneObject& object);
// Returns none for an entry that is missing or has no small icon.
Sprite* GetSmallIcon(const IAttributable* entry);
// Lets icons of the item fly to its counter. Nothing flies outside the menu.
void FlyToCounter(DataManager& dataManager, int32_t itemId, int amount, Transform& start);

}  // namespace Road
}  // namespace game
