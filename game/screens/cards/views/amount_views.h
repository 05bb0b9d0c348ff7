#pragma once
// Views of how many there are of an item, and of what that is enough for.
#include "game/screens/cards/views/item_view.h"

namespace game {

class EquipmentsManager;
class InventoriesManager;
class ItemData;
class ItemsManager;
class PurchasesManager;

// Shows the size of a stack. For keys it adds how many the player owns: "3/7".
class AttributableAmountView : public AttributableNumberView {
    REFLECTED(AttributableAmountView, AttributableNumberView)
    static void Describe(Fields<AttributableAmountView>& fields);

    void Construct(Needs needs) { needs(_inventoriesManager); }
    void Show(const IAttributable& item) override;

    bool _translateSuffix = false;  // The suffix is a key, whose translation follows after a space.
    bool _noShowInventory = false;  // Keys are shown like any other item.
    const InventoriesManager* _inventoriesManager = nullptr;
};

// Shows how many cards a case holds, or how many cases a reward gives.
class AttributableAmountCardPackView : public AbstractItemView {
    REFLECTED(AttributableAmountCardPackView, AbstractItemView)
    static void Describe(Fields<AttributableAmountCardPackView>& fields);

public:
    void Initialize(DataRef data) override;

private:
    Ref<Label> _amountLabel;
    bool _prefix = false;  // The number follows an "x".
};

// A bar of the cards that the player owns against those that the next level takes.
class RequirementBarView : public AbstractItemView {
    REFLECTED(RequirementBarView, AbstractItemView)
    static void Describe(Fields<RequirementBarView>& fields);

protected:
    // Returns 0 for an item that is unknown or has no levels.
    int32_t GetRequired(int32_t itemId) const;
    void ShowBar(int32_t owned, int32_t required) const;

    Ref<SceneObject> _upgradeMarker;
    const ItemsManager* _itemsManager = nullptr;

private:
    void Construct(Needs needs) { needs(_itemsManager); }

    Ref<Label> _amountLabel;
    Ref<Image> _amountBar;
    Ref<Sprite> _activeBar, _passiveBar;
};

// The bar of a stack. Its marker says that both the cards and the currency are there.
class AttributableAmountRequirementView : public RequirementBarView {
    REFLECTED(AttributableAmountRequirementView, RequirementBarView)
    static void Describe(Fields<AttributableAmountRequirementView>& fields);

public:
    void Initialize(DataRef data) override;

private:
    void Construct(Needs needs) { needs(_purchasesManager); }
    void OnDisable() override;
    bool CanUpgrade(const ItemData& card, int32_t required) const;

    // These optional objects come on with the marker, the second for weapons only. They stay until the view is disabled.
    Ref<SceneObject> _allInfo, _weaponInfo;
    PurchasesManager* _purchasesManager = nullptr;
};

// The bar of the item that a reward gives. Its marker says that the cards are there.
class ItemRewardAmountRequirementView : public RequirementBarView {
    REFLECTED(ItemRewardAmountRequirementView, RequirementBarView)
public:
    void Initialize(DataRef data) override;

private:
    void Construct(Needs needs) { needs(_inventoriesManager); }

    const InventoriesManager* _inventoriesManager = nullptr;
};

// Marks the player's strongest card of a kind when it is stronger than what he wears, and every card for an empty slot.
class AttributableBestPowerView : public AbstractItemView {
    REFLECTED(AttributableBestPowerView, AbstractItemView)
    static void Describe(Fields<AttributableBestPowerView>& fields);

public:
    void Initialize(DataRef data) override;

private:
    void Construct(Needs needs) { needs(_equipmentsManager, _itemsManager, _inventoriesManager); }
    float GetBestUnequippedPower(const Type& equipmentType) const;

    Ref<SceneObject> _best;
    const EquipmentsManager* _equipmentsManager = nullptr;
    const ItemsManager* _itemsManager = nullptr;
    const InventoriesManager* _inventoriesManager = nullptr;
};

}  // namespace game
