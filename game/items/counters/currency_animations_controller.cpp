/*
 * Starts fly-ins towards registered counters by two routes. An item added to an inventory leads to
 * OnItemAdded, and a screen's call to Animate or AnimateReward leads to Fly. Both routes wait for
 * an animation from the assets manager, look the counter up again and then initialize the
 * animation. Only Fly sets _isAnimate and reports through Complete, so fly-ins started by the
 * inventory event never raise CompleteAction.
 */
#include "game/items/counters/currency_animations_controller.h"

#include <algorithm>

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/items/items_manager.h"
#include "game/items/rewards/rewards.h"
#include "game/services/assets/assets_manager.h"
#include "game/services/scene_data/data_manager.h"
#include "game/services/touch/input_manager.h"

namespace game {

REGISTER(CurrencyAnimationsController)
void CurrencyAnimationsController::Describe(Fields<CurrencyAnimationsController>& fields) {
    FIELDS(_excludeItemsFilter, _currencyAnimationContract);
}

void CurrencyAnimationsController::Construct(Needs needs, DataManager& dataManager) {
    needs(_inventoriesManager, _itemsManager, _assetsManager, _inputManager);
    dataManager.SetData(DataID, this);
}

void CurrencyAnimationsController::OnEnable() {
    // The inventory id is ignored, so an addition to any inventory counts.
    const auto onAdded = [this](int32_t, int32_t itemId, int32_t amount, const PlacementInfo&) {
        OnItemAdded(itemId, amount).Forget();
    };
    WhileEnabled(_inventoriesManager->OnItemAdded.Subscribe(onAdded));
}

// Registering the same view twice keeps two entries, and each removal takes out one of them.
void CurrencyAnimationsController::AddCurrencyViewTransform(int32_t itemId, RectTransform& view) {
    _currencyViewDictionary[itemId].emplace_back(&view);
}
void CurrencyAnimationsController::RemoveCurrencyViewTransform(int32_t itemId, RectTransform& view) {
    auto* views = _currencyViewDictionary.Find(itemId);
    if (!views) return;
    const auto found = std::ranges::find(*views, &view, &Ref<RectTransform>::Get);
    if (found != views->end()) views->erase(found);
}
// If A and then B are registered, icons fly to B; once B is removed they fly to A again. Removal
// can leave an empty list under the id, hence the test before back().
RectTransform* CurrencyAnimationsController::FindView(int32_t itemId) const {
    const auto* views = _currencyViewDictionary.Find(itemId);
    return views && !views->empty() ? views->back().Get() : nullptr;
}

Task<> CurrencyAnimationsController::OnItemAdded(int32_t itemId, int amount) {
    const ItemData* item = _itemsManager->GetItemData(itemId);
    // These tests come before the request, so no animation is fetched for an item that can't or
    // shouldn't fly.
    if (!item || !FindView(itemId) ||
        std::ranges::find(_excludeItemsFilter, itemId, &UIDRef<ItemsConfig>::Id) != _excludeItemsFilter.end())
        co_return;
    CurrencyAnimation* animation = co_await _assetsManager->GetAsset(_currencyAnimationContract);
    const RectTransform* view = FindView(itemId);
    if (!view) co_return animation->GetObject().SetActive(false);  // its counter went meanwhile
    // From what the player presses.
    const Interactable* pressed = _inputManager->GetCurrentInteractable(0);
    // With nothing pressed, the icons start from the animation's own place.
    animation->Initialize(*item, amount, pressed ? pressed->GetTransform() : animation->GetTransform(),
                          view->GetPosition());
}

void CurrencyAnimationsController::Animate(int32_t itemId, int amount, Transform& start,
                                           std::optional<ProggresInfo> lastValue, bool extra) {
    // Fly dereferences the item data without a test of its own and relies on this one.
    if (FindView(itemId) && _itemsManager->GetItemData(itemId)) Fly(itemId, amount, &start, lastValue, extra).Forget();
}

void CurrencyAnimationsController::AnimateReward(const IReward* reward,
                                                 const std::function<Transform*(int32_t itemId)>& getStart) {
    // Asks `getStart` only for item rewards. Parts of a ComplexReward are looked at one level
    // deep, so a ComplexReward inside another isn't opened.
    const auto animate = [&](const IReward* part) {
        const auto* items = Cast<ItemReward>(part);
        if (Transform* start = items ? getStart(items->ItemId()) : nullptr)
            Animate(items->ItemId(), items->Amount(), *start);
    };
    animate(reward);
    if (const auto* complex = Cast<ComplexReward>(reward))
        for (const auto& part : complex->Rewards()) animate(part.get());
}

Task<> CurrencyAnimationsController::Fly(int32_t itemId, int amount, Ref<Transform> start,
                                         std::optional<ProggresInfo> lastValue, bool extra) {
    // Set before the wait, so that the time spent fetching the animation already counts as
    // animating for those who poll IsAnimate.
    _isAnimate = true;
    CurrencyAnimation* animation = co_await _assetsManager->GetAsset(_currencyAnimationContract);
    const RectTransform* view = FindView(itemId);
    // The counter may have gone during the wait. Complete still has to run, or IsAnimate would
    // stay true and counters waiting on it would be held up.
    if (!view) {
        animation->GetObject().SetActive(false);
        co_return Complete(lastValue);
    }
    const auto complete = [this](const std::optional<ProggresInfo>& info) { Complete(info); };
    // `start` is a Ref because its object may vanish during the wait; the animation's own
    // transform then takes its place.
    animation->Initialize(*_itemsManager->GetItemData(itemId), amount, start ? *start : animation->GetTransform(),
                          view->GetPosition(), complete, lastValue, extra);
}

void CurrencyAnimationsController::Complete(const std::optional<ProggresInfo>& lastValue) {
    // Cleared before the event, so a listener that asks IsAnimate already gets false.
    _isAnimate = false;
    CompleteAction.Raise(lastValue);
}

}  // namespace game
