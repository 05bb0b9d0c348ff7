#pragma once
// The counter of a currency. What comes flying in is counted up when it has landed, all else is shown at once.
#include "engine/tween/tween.h"
#include "game/core/ids/constants.h"
#include "game/items/items_config.h"
#include "game/ui/framework/ui_element.h"

namespace engine {
class Label;
}

namespace game {

class CurrencyAnimationsController;
class InventoriesConfig;
class InventoriesManager;
class Item;

class ItemAmountDisplay : public UiElement {
    REFLECTED(ItemAmountDisplay, UiElement)
    static void Describe(Fields<ItemAmountDisplay>& fields);

public:
    static constexpr double FallbackDelay = 0.5;  // seconds that an increase waits for a fly-in to begin

    void UpdateState();  // shows the present amount at once
    std::string FormatAmount(int amount) const;
    void Animate();  // counts from the amount shown to the present one

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void Construct(Needs needs);
    void Subscribe();
    void Unsubscribe();
    const Item* GetItem() const;  // or none
    void Show(int amount);
    void OnSomeInventoryItemsChangedHandler(int32_t inventoryId, int32_t itemId);
    void StartFallbackUpdate();
    void CancelFallbackUpdate();
    Task<> FallbackUpdateAsync(CancelToken token);

    UIDRef<ItemsConfig> _itemId;
    UIDRef<InventoriesConfig> _inventoryId = Constants::BaseInventoryId;
    Ref<Label> _amountText;
    std::string _audio;  // while it counts

    InventoriesManager* _inventoriesManager = nullptr;
    bool _subscribed = false;
    Subscriptions _subscriptions;
    Ref<CurrencyAnimationsController> _currencyAnimationsController;
    Tween _tween;
    int _lastValue = 0;
    std::optional<CancelSource> _fallbackCts;  // set while a deferred update is pending
};

}  // namespace game
