/*
 * Shows the amount of one item in one inventory and keeps it current while enabled. Inventory
 * events lead to a comparison with _lastValue: a decrease is shown at once, while an increase
 * starts a delayed update that leaves time for a fly-in. When the controller raises
 * CompleteAction, Animate counts up from the number shown. The delayed update then finds
 * _lastValue already at the present amount and does nothing.
 */
#include "game/items/counters/item_amount_display.h"

#include "engine/base/register.h"
#include "engine/tasks/waits.h"
#include "engine/ui/label.h"
#include "game/core/ids/constants.h"
#include "game/core/utilities/labels.h"
#include "game/items/counters/currency_animations_controller.h"
#include "game/items/inventories/inventories_config.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/presentation/audio/audio_manager.h"
#include "game/services/scene_data/data_manager.h"

namespace game {

REGISTER(ItemAmountDisplay)
void ItemAmountDisplay::Describe(Fields<ItemAmountDisplay>& fields) {
    FIELDS(_itemId, _inventoryId, _amountText, _audio);
}

// Only enabled counters subscribe: icons must not fly to one that the player can't see.
void ItemAmountDisplay::Construct(Needs needs) {
    needs(_inventoriesManager);
    UpdateState();
}

void ItemAmountDisplay::OnEnable() {
    UiElement::OnEnable();
    // Catches up with changes made while the counter was disabled and not subscribed.
    UpdateState();
    Subscribe();
}
void ItemAmountDisplay::OnDisable() {
    CancelFallbackUpdate();
    Unsubscribe();
    UiElement::OnDisable();
}

void ItemAmountDisplay::Subscribe() {
    // The flag makes a repeated call harmless: without it the view would be registered and the
    // handlers added twice.
    if (std::exchange(_subscribed, true)) return;
    const auto onChanged = [this](int32_t inventoryId, int32_t itemId, int32_t, const PlacementInfo&) {
        OnSomeInventoryItemsChangedHandler(inventoryId, itemId);
    };
    _subscriptions.Add(_inventoriesManager->OnItemAdded.Subscribe(onChanged));
    _subscriptions.Add(_inventoriesManager->OnItemRemoved.Subscribe(onChanged));
    _currencyAnimationsController =
        _dataManager->GetData<CurrencyAnimationsController>(CurrencyAnimationsController::DataID);
    // Without a controller the inventory subscriptions still stand, so the amount stays current
    // and just no icons fly here.
    if (!_currencyAnimationsController) return;
    _currencyAnimationsController->AddCurrencyViewTransform(_itemId, static_cast<RectTransform&>(GetTransform()));
    // The event names no item, so this counter also runs Animate after a fly-in for another one.
    _subscriptions.Add(_currencyAnimationsController->CompleteAction.Subscribe([this](const auto&) { Animate(); }));
}
void ItemAmountDisplay::Unsubscribe() {
    if (!std::exchange(_subscribed, false)) return;
    if (_currencyAnimationsController)
        _currencyAnimationsController->RemoveCurrencyViewTransform(_itemId,
                                                                   static_cast<RectTransform&>(GetTransform()));
    _subscriptions.Unsubscribe();
}

std::string ItemAmountDisplay::FormatAmount(int amount) const {
    return _itemId.Id() == Constants::HardCurrencyId ? std::to_string(amount) : ShortenToK(float(amount));
}
const Item* ItemAmountDisplay::GetItem() const { return _inventoriesManager->GetItem(_inventoryId, _itemId); }
void ItemAmountDisplay::Show(int amount) {
    if (_amountText) _amountText->SetText(FormatAmount(amount));
    _lastValue = amount;
}
void ItemAmountDisplay::UpdateState() {
    _tween.Kill();  // A count that went on would end on an older amount.
    if (const Item* item = GetItem())
        Show(item->Amount());
    else if (_amountText)
        _amountText->SetText(FormatAmount(0));
}

void ItemAmountDisplay::OnSomeInventoryItemsChangedHandler(int32_t inventoryId, int32_t itemId) {
    const Item* item = GetItem();
    // Comparing the item objects checks inventory and item id in one go: a change elsewhere yields
    // a different object.
    if (!item || _inventoriesManager->GetItem(inventoryId, itemId) != item) return;
    // With 100 shown, a new amount of 120 is deferred and 80 appears immediately.
    if (item->Amount() > _lastValue)
        StartFallbackUpdate();
    else
        UpdateState();
}

// An increase waits for its icons to land, and isn't lost when none fly.
void ItemAmountDisplay::StartFallbackUpdate() {
    // Further increases share the pending wait. If 10 and then 5 are added within the delay, the
    // one update at its end shows both.
    if (!_fallbackCts) FallbackUpdateAsync(_fallbackCts.emplace().GetToken()).Forget();
}
void ItemAmountDisplay::CancelFallbackUpdate() {
    if (_fallbackCts) std::exchange(_fallbackCts, std::nullopt)->Cancel();
}
Task<> ItemAmountDisplay::FallbackUpdateAsync(CancelToken token) {
    co_await UnscaledSeconds(FallbackDelay, token);
    // The controller is tested again inside the wait, since its Ref may become empty meanwhile.
    if (_currencyAnimationsController)
        co_await Until([this] { return !_currencyAnimationsController || !_currencyAnimationsController->IsAnimate(); },
                       token);
    // Cleared first, so that the next increase can start a new wait.
    _fallbackCts.reset();
    if (const Item* item = GetItem(); item && item->Amount() != _lastValue) UpdateState();
}

void ItemAmountDisplay::Animate() {
    const Item* item = GetItem();
    if (!item) return;
    // An earlier count is stopped before the new one starts, or both would write to the label.
    // Show keeps _lastValue at the number on display, so the new count goes on from there.
    _tween.Kill();
    _tween = Tween::Between(*this, _lastValue, item->Amount(), 1, [this](int shown) {
                 Show(shown);
                 if (!_audio.empty()) Legacy::AudioManager::Play(_audio);
             }).Unscaled();
    _lastValue = item->Amount();  // until its first step: who waited for the icons to land has nothing to do
}

}  // namespace game
