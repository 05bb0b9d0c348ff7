/*
 * Holds what the road screens share: the groups of images and animations that mark a completion,
 * the locking of a scroll view with its exit button, and helpers for centring, ordering, icons and
 * currency flights. Lock, Loosen and Unlock form a sequence in which Loosen is an optional middle
 * step. The Road helpers keep no state of their own and work on what the caller passes in.
 */
#include "game/screens/roads/road_parts.h"

#include "engine/animation/clip_player.h"
#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/scroll_view.h"
#include "game/core/attributes/tags.h"
#include "game/items/counters/currency_animations_controller.h"
#include "game/items/sprite_attributes.h"
#include "game/services/scene_data/data_manager.h"
#include "game/ui/buttons/button.h"

namespace game {

void UpgradeGroup::Describe(Fields<UpgradeGroup>& fields) {
    fields("CompleteImages", &UpgradeGroup::CompleteImages)("CompleteAnimations", &UpgradeGroup::CompleteAnimations);
    fields("Dalay", &UpgradeGroup::Dalay);
}

void UpgradeGroup::Play() const {
    Road::SetActive(CompleteImages, true);
    for (const auto& animation : CompleteAnimations) animation->Play();
}

void UpgradeGroup::Reset() const {
    Road::SetActive(CompleteImages, false);
    // The animations are put in their final pose, not their first one, while the images are hidden
    // until Play.
    for (const auto& animation : CompleteAnimations) animation->SampleEnd();
}

void Road::Lock(ScrollView& scroll, Button& exit) {
    scroll.SetInertia(false);
    scroll.SetEnabled(false);
    exit.SetIsInteractable(false);
    exit.SetState(ButtonState::Passive);
    scroll.SetEdge(ScrollView::Edge::Hard);
}

// Only inertia and the elastic edge come back here. The list stays disabled and the exit button
// passive until Unlock.
void Road::Loosen(ScrollView& scroll) {
    scroll.SetInertia(true);
    scroll.SetEdge(ScrollView::Edge::Elastic);
}

void Road::Unlock(const Ref<ScrollView>& scroll, const Ref<Button>& exit) {
    // If either one is missing, neither is touched.
    if (!scroll || !exit) return;
    Loosen(*scroll);
    scroll->SetEnabled(true);
    exit->SetIsInteractable(true);
    exit->SetState(ButtonState::Active);
}

float Road::GetWayToCenter(const ScrollView& scroll, const Transform& target) {
    const RectTransform &viewport = scroll.GetViewport(), &content = *scroll.GetContent();
    const Rect window = viewport.GetRect();
    const glm::vec3 center = viewport.ToWorld(glm::vec3((window.min + window.max) / 2.f, 0));
    // Both points are taken into the content's space, so the result is in its own units whatever
    // the scale of the canvas. With the centre at -300 and the target at -500 the way is 200: the
    // target lies below the centre, and the content must rise by that much.
    return content.ToLocal(center).y - content.ToLocal(target.GetPosition()).y;
}

void Road::SetActive(const std::vector<Ref<SceneObject>>& objects, bool isActive) {
    for (const auto& object : objects) object->SetActive(isActive);
}

void Road::MoveToEnd(SceneObject& object) { object.SetSiblingIndex(std::numeric_limits<int>::max()); }

Sprite* Road::GetSmallIcon(const IAttributable* entry) {
    // A missing entry and an entry without the attribute both end in a null sprite, which callers
    // must expect.
    const auto* icon = entry ? entry->GetAttribute<StaticsTag, SmallIconAttribute>() : nullptr;
    return icon ? icon->Value().Get() : nullptr;
}

void Road::FlyToCounter(DataManager& dataManager, int32_t itemId, int amount, Transform& start) {
    auto* flights = dataManager.GetData<CurrencyAnimationsController>(CurrencyAnimationsController::DataID);
    // Without the controller the flight is left out silently, so nothing may depend on its being
    // played.
    if (flights) flights->Animate(itemId, amount, start);
}

}  // namespace game
