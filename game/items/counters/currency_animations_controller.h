#pragma once
// Lets what the player gains fly into the counter that shows it: by itself for each item that comes into an inventory, or
// when a screen says so. Counters register with it; screens find it in the DataManager under DataID.
#include <functional>

#include "game/items/counters/currency_animation.h"
#include "game/items/items_config.h"
#include "game/services/assets/asset_contract.h"

namespace game {

class AssetsManager;
class DataManager;
class InputManager;
class InventoriesManager;
class IReward;
class ItemsManager;

class CurrencyAnimationsController : public Component {
    REFLECTED(CurrencyAnimationsController, Component)
    static void Describe(Fields<CurrencyAnimationsController>& fields);

public:
    static constexpr const char* DataID = "Currency Animation Handler";

    // An item's icons fly to the counter that was added last.
    void AddCurrencyViewTransform(int32_t itemId, RectTransform& view);
    void RemoveCurrencyViewTransform(int32_t itemId, RectTransform& view);
    const Map<int32_t, std::vector<Ref<RectTransform>>>& CurrencyViewDictionary() const {
        return _currencyViewDictionary;
    }

    // Lets icons fly from `start`. Without a counter for the item nothing happens. `lastValue` comes back in
    // CompleteAction, and `extra` gives the icons the richer trail.
    void Animate(int32_t itemId, int amount, Transform& start, std::optional<ProggresInfo> lastValue = {},
                 bool extra = false);
    // The same for each item of a reward. `getStart` returns where the item comes from, or none when it doesn't fly.
    void AnimateReward(const IReward* reward, const std::function<Transform*(int32_t itemId)>& getStart);
    // True from an Animate until the first of the running ones has landed.
    bool IsAnimate() const { return _isAnimate; }
    // Raised when the icons of an Animate have landed.
    Event<const std::optional<ProggresInfo>&> CompleteAction;

protected:
    void OnEnable() override;

private:
    void Construct(Needs needs, DataManager& dataManager);
    RectTransform* FindView(int32_t itemId) const;
    Task<> OnItemAdded(int32_t itemId, int amount);
    Task<> Fly(int32_t itemId, int amount, Ref<Transform> start, std::optional<ProggresInfo> lastValue, bool extra);
    void Complete(const std::optional<ProggresInfo>& lastValue);

    std::vector<UIDRef<ItemsConfig>> _excludeItemsFilter;  // These fly only by Animate.
    AddressableInstantiateContract<CurrencyAnimation> _currencyAnimationContract;
    Map<int32_t, std::vector<Ref<RectTransform>>> _currencyViewDictionary;
    bool _isAnimate = false;

    InventoriesManager* _inventoriesManager = nullptr;
    ItemsManager* _itemsManager = nullptr;
    AssetsManager* _assetsManager = nullptr;
    InputManager* _inputManager = nullptr;
};

}  // namespace game
