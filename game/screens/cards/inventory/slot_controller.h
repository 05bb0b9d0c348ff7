#pragma once
// The controller keeps a view showing what is equipped in one slot, and hides the view while the slot is empty. The view
// also follows what the player owns, because that decides whether the card can be upgraded. The template names the slot in
// the statics group: "StaticsTag": { "ChestAttribute": {} }.
#include "game/core/attributes/attribute_handler.h"

namespace game {

class BaseDataContainer;
class EnemyProfileManager;
class EquipmentsManager;
class InventoriesManager;
class Item;
class ItemsManager;
class UpgradeManager;

class SlotController : public AttributableComponent {
    REFLECTED(SlotController, AttributableComponent)
    static void Describe(Fields<SlotController>& fields);

protected:
    void OnEnable() override;

private:
    void Construct(Needs needs) {
        needs(_equipmentsManager, _upgradeManager, _enemyProfileManager, _itemsManager, _inventoriesManager);
    }
    void CardUpdate();
    Task<> ItemsChange();
    std::shared_ptr<Item> FindItem() const;

    Ref<BaseDataContainer> _cardView;
    bool _isPlayerEquipment = true;  // When it is off, the view shows the equipment of the next opponent.
    bool _bestWeapon = false;        // When it is on, the view shows the strongest weapon instead of a slot.
    bool _isUpdateDue = false;       // Items have changed, and the view doesn't show it yet.

    EquipmentsManager* _equipmentsManager = nullptr;
    UpgradeManager* _upgradeManager = nullptr;
    const EnemyProfileManager* _enemyProfileManager = nullptr;
    const ItemsManager* _itemsManager = nullptr;
    const InventoriesManager* _inventoriesManager = nullptr;
};

}  // namespace game
