// Cheats that give, take and wear items.
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "game/combat/combat_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/core/conditions/condition_attributes.h"
#include "game/core/ids/constants.h"
#include "game/devtools/cheats/cheat_kinds.h"
#include "game/items/counters/currency_animations_controller.h"
#include "game/items/equipment/equipment_attributes.h"
#include "game/items/equipment/equipments_manager.h"
#include "game/items/inventories/inventories_config.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/items/items_manager.h"
#include "game/items/rewards/rewards.h"
#include "game/items/rewards/rewards_manager.h"
#include "game/progression/cases/cases_config.h"
#include "game/progression/gameplay_events/gameplay_events_manager.h"
#include "game/services/scene_data/data_manager.h"
#include "game/shop/offers/unlock_item_condition.h"

namespace game {

namespace {

// The player owns every card afterwards, but gets no more of any.
class CheatAddAllItems : public OneShotCheat {
    REFLECTED(CheatAddAllItems, OneShotCheat)
    void Construct(Needs needs) { needs(_inventoriesManager, _itemsManager); }

    void Use() override {
        // An item counts as a card here if it has a PowerAttribute under CharacteristicsTag. The
        // others are skipped.
        for (const auto& item : _itemsManager->GetAllItemData())
            if (item->GetAttribute<CharacteristicsTag, PowerAttribute>())
                _inventoriesManager->AddItem(Constants::BaseInventoryId, item->Id(), 0, CheatPlacement);
    }

    InventoriesManager* _inventoriesManager = nullptr;
    const ItemsManager* _itemsManager = nullptr;
};
REGISTER(CheatAddAllItems)

// The player gets enough of everything that he owns to upgrade it to the end.
class CheatUpgradeAllExisting : public OneShotCheat {
    REFLECTED(CheatUpgradeAllExisting, OneShotCheat)
    static void Describe(Fields<CheatUpgradeAllExisting>& fields) { FIELDS(_upgradeAmount); }
    void Construct(Needs needs) { needs(_inventoriesManager); }

    void Use() override {
        // Every owned item gets the same amount, however far it has been upgraded. It goes to the
        // base inventory, whichever one the item was found in.
        for (const auto& item : _inventoriesManager->GetItems())
            _inventoriesManager->AddItem(Constants::BaseInventoryId, item->Id(), _upgradeAmount, CheatPlacement);
    }

    // Content can set another amount; 1000 holds when it doesn't.
    int32_t _upgradeAmount = 1000;
    InventoriesManager* _inventoriesManager = nullptr;
};
REGISTER(CheatUpgradeAllExisting)

// ---- Items that content lists.

struct ItemAddInfo {
    static void Describe(Fields<ItemAddInfo>& fields) { FIELDS(InventoryId, ItemDataId, Amount); }

    // An entry in content may leave out the inventory and then means the base one.
    UIDRef<InventoriesConfig> InventoryId = Constants::BaseInventoryId;
    UIDRef<ItemsConfig> ItemDataId;
    int32_t Amount = 0;
};

class CheatAddFixedItems : public OneShotCheat {
    REFLECTED(CheatAddFixedItems, OneShotCheat)
    static void Describe(Fields<CheatAddFixedItems>& fields) { FIELDS(_itemsToAdd); }
    void Construct(Needs needs) { needs(_inventoriesManager, _dataManager); }

    void Use() override {
        // The three names are bound by position, so they must follow the order of the members in
        // ItemAddInfo. A fourth member there would stop this line and the one in
        // CheatRemoveFixedItems from compiling.
        for (const auto& [inventory, item, amount] : _itemsToAdd) {
            // Entries are handled in turn and not merged: the same item listed twice with 50 is
            // added twice.
            _inventoriesManager->AddItem(inventory, item, amount, CheatPlacement);
            if (item != Constants::ExpItemId) continue;
            // These icons are only for show. The experience bar tells the new value when it is next enabled.
            using Animations = CurrencyAnimationsController;
            // No controller may be registered at the moment. The icons are then left out, but the
            // experience has already been added above.
            if (auto* animations = _dataManager->GetData<Animations>(Animations::DataID))
                animations->Animate(item, amount, animations->GetTransform());
        }
    }

    std::vector<ItemAddInfo> _itemsToAdd;
    InventoriesManager* _inventoriesManager = nullptr;
    DataManager* _dataManager = nullptr;
};
REGISTER(CheatAddFixedItems)

class CheatRemoveFixedItems : public OneShotCheat {
    REFLECTED(CheatRemoveFixedItems, OneShotCheat)
    static void Describe(Fields<CheatRemoveFixedItems>& fields) { FIELDS(_itemsToAdd); }
    void Construct(Needs needs) { needs(_inventoriesManager); }

    // The amounts go to RemoveItem as they stand, so an entry of 50 takes 50 away and needs no
    // minus sign.
    void Use() override {
        for (const auto& [inventory, item, amount] : _itemsToAdd)
            _inventoriesManager->RemoveItem(inventory, item, amount, CheatPlacement);
    }

    // Whatever the name says, these are the items to take away. Describe uses the same name, so a
    // new name here concerns content too.
    std::vector<ItemAddInfo> _itemsToAdd;
    InventoriesManager* _inventoriesManager = nullptr;
};
REGISTER(CheatRemoveFixedItems)

// ---- An item that the tester picks.

class SelectedItemCheat : public CheatDoubleDropdownWithNumber {
    // The base of the two cheats below. It holds the choice and builds the label, and they add
    // only the direction and the action. The main id is the item and the secondary id is the
    // inventory.
    REFLECTED(SelectedItemCheat, CheatDoubleDropdownWithNumber)
    static void Describe(Fields<SelectedItemCheat>& fields) {
        FIELDS(_inventoryId, ItemId, _options, _secondaryOptions);
    }
    void Construct(Needs needs) { needs(_inventoriesManager); }

public:
    int32_t Id() const override { return ItemId; }
    // DropdownWithNumberCheatView calls this as soon as it is set up, with the first of the
    // Options, so an item set by content lasts only until then unless the list is empty.
    void SetId(int32_t id) override { ItemId = id; }
    std::vector<UIDInfo> Options() const override { return _options->GetIds(); }
    int32_t SecondaryId() const override { return _inventoryId; }
    void SetSecondaryId(int32_t id) override { _inventoryId = id; }
    std::vector<UIDInfo> SecondaryOptions() const override { return _secondaryOptions->GetIds(); }

protected:
    std::string GetLabel(std::string_view direction) const {
        // CheatBase is named outright because the subclasses override CheatName with this very
        // label; a plain call would come back here without end. With the name Add, the item Gold,
        // the direction to and the inventory Base, it gives "Add Gold to Base ", with a space at
        // the end.
        return Format("{0} {1} {2} {3} ", CheatBase::CheatName(), ItemId.TryGetName(), direction,
                      _inventoryId.TryGetName());
    }

    InventoriesManager* _inventoriesManager = nullptr;

private:
    // The menu never changes this one, so it stays the base inventory unless content or code sets
    // another.
    UIDRef<InventoriesConfig> _inventoryId = Constants::BaseInventoryId;
    UIDRef<ItemsConfig> ItemId;
    Ref<ItemsConfig> _options;
    Ref<InventoriesConfig> _secondaryOptions;
};
REGISTER(SelectedItemCheat)

class CheatAddSelectedItems : public SelectedItemCheat {
    REFLECTED(CheatAddSelectedItems, SelectedItemCheat)
    std::string CheatName() const override { return GetLabel("to"); }
    // AddItem wants the inventory first, so the secondary id goes before the main one. Both are
    // plain numbers here, and the compiler wouldn't notice a swap.
    void Use() override { _inventoriesManager->AddItem(SecondaryId(), Id(), Amount, CheatPlacement); }
};
REGISTER(CheatAddSelectedItems)

class CheatRemoveSelectedItems : public SelectedItemCheat {
    REFLECTED(CheatRemoveSelectedItems, SelectedItemCheat)
    std::string CheatName() const override { return GetLabel("from"); }
    // The order is the same as in CheatAddSelectedItems: the inventory, then the item.
    void Use() override { _inventoriesManager->RemoveItem(SecondaryId(), Id(), Amount, CheatPlacement); }
};
REGISTER(CheatRemoveSelectedItems)

// ---- Looks, cases and what the player wears.

class CheatOpenAllCustomization : public OneShotCheat {
    REFLECTED(CheatOpenAllCustomization, OneShotCheat)
    void Construct(Needs needs) { needs(_gameplayEventsManager); }

    void Use() override {
        for (const ItemData* item : _gameplayEventsManager->GetAllCustomizationItems()) {
            const auto* attribute = item->GetAttribute<StaticsTag, ConditionAttribute>();
            // A look with no ConditionAttribute and one with another kind of condition both give
            // null here, and both end in the warning. The loop then goes on with the next look.
            if (auto* condition = attribute ? Cast<UnlockItemCondition>(attribute->Value().get()) : nullptr)
                condition->ForceSatisfy();
            else
                Log::Warning(
                    Format("The look {0} has no UnlockItemCondition, so it stays as it is.", item->Id().ToString()));
        }
    }

    GameplayEventsManager* _gameplayEventsManager = nullptr;
};
REGISTER(CheatOpenAllCustomization)

class CheatOpenCase : public OneShotCheat {
    REFLECTED(CheatOpenCase, OneShotCheat)
    static void Describe(Fields<CheatOpenCase>& fields) { FIELDS(_caseReward); }
    void Construct(Needs needs) { needs(_rewardsManager); }
    // Receiving runs as a task that nobody waits for, so Use returns without knowing whether the
    // case was received.
    void Use() override { _rewardsManager->TryReceive(_caseReward, InventoryRewardSource()).Forget(); }

    std::shared_ptr<CaseReward> _caseReward;
    RewardsManager* _rewardsManager = nullptr;
};
REGISTER(CheatOpenCase)

// It only has its entry in the menu.
class CheatEquipFixedItem : public OneShotCheat {
    REFLECTED(CheatEquipFixedItem, OneShotCheat)
    static void Describe(Fields<CheatEquipFixedItem>& fields) { FIELDS(_targetItem); }
    // The call goes to Base, since a plain CheatName would call itself. The item is part of the
    // name, so several entries of this cheat can be told apart.
    std::string CheatName() const override { return Format("{0} {1}", Base::CheatName(), _targetItem.ToString()); }
    void Use() override {}

    UID _targetItem;
};
REGISTER(CheatEquipFixedItem)

// The slot returns to what a new player has in it.
class CheatUnequipFixedItem : public OneShotCheat {
    REFLECTED(CheatUnequipFixedItem, OneShotCheat)
    static void Describe(Fields<CheatUnequipFixedItem>& fields) { FIELDS(_targetItem, _targetEquipment); }
    void Construct(Needs needs) { needs(_equipmentsManager); }

    std::string CheatName() const override {
        // The slot is told by the type of the attribute, not by its value. The pointer must not be
        // null, here or in Use.
        return Format("{0} {1} in {2}", Base::CheatName(), _targetItem.ToString(), _targetEquipment->GetType().name);
    }
    void Use() override {
        // The attribute carries both parts of the request, the slot by its type and the item by
        // its value, so the item has to be set before the manager gets it.
        _targetEquipment->SetValue(_targetItem);
        _equipmentsManager->UnequipItem(*_targetEquipment);
    }

    UID _targetItem;
    // The main weapon is the default slot. Content picks another by giving another kind of
    // EquipmentAttribute.
    std::shared_ptr<EquipmentAttribute> _targetEquipment = Make<MainWeaponAttribute>();
    EquipmentsManager* _equipmentsManager = nullptr;
};
REGISTER(CheatUnequipFixedItem)

}  // namespace

}  // namespace game
