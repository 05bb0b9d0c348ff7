#pragma once
// The controller keeps a view showing what is equipped in one slot, and hides the view while the slot is empty. The
// template names the slot in the statics group: "StaticsTag": { "ChestAttribute": {} }.
#include "game/core/attributes/attribute_handler.h"

namespace game {

class BaseDataContainer;
class EnemyProfileManager;
class EquipmentsManager;
class Item;
class ItemsManager;
class UpgradeManager;

class SlotController : public AttributableComponent {
    REFLECTED(SlotController, AttributableComponent)
    static void Describe(Fields<SlotController>& fields);

protected:
    void OnEnable() override;

private:
    void Construct(Needs needs) { needs(_equipmentsManager, _upgradeManager, _enemyProfileManager, _itemsManager); }
    void CardUpdate();
    std::shared_ptr<Item> FindItem() const;

    Ref<BaseDataContainer> _cardView;
    bool _isPlayerEquipment = true;  // When it is off, the view shows the equipment of the next opponent.
    bool _bestWeapon = false;        // When it is on, the view shows the strongest weapon instead of a slot.

    EquipmentsManager* _equipmentsManager = nullptr;
    UpgradeManager* _upgradeManager = nullptr;
    const EnemyProfileManager* _enemyProfileManager = nullptr;
    const ItemsManager* _itemsManager = nullptr;
};

}  // namespace game
