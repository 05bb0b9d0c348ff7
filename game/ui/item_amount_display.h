#pragma once
// The counter of a currency. What comes flying in is counted up when it has landed, all else is shown at once.
#include "engine/tween/tween.h"
#include "game/items/items_config.h"
#include "game/ui/ui_element.h"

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
    void UpdateState();  // the present amount at once

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void Construct(InventoriesManager& inventoriesManager, DataManager& dataManager);
    std::string FormatAmount(int amount) const;
    const Item* GetItem() const;  // or none
    void Show(int amount);
    void TakeChange(int32_t inventoryId, int32_t itemId);
    void Animate();
    Task<> FallbackUpdate(CancelToken token);

    UIDRef<ItemsConfig> _itemId;
    UIDRef<InventoriesConfig> _inventoryId;
    Ref<Label> _amountText;
    std::string _audio;  // while it counts

    InventoriesManager* _inventoriesManager = nullptr;
    DataManager* _dataManager = nullptr;
    Ref<CurrencyAnimationsController> _currencyAnimationsController;
    Tween _tween;
    int _lastValue = 0;
    bool _isUpdatePending = false;
};

}  // namespace game
