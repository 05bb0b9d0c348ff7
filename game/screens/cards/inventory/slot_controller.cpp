/*
 * Keeps one card view in step with the equipment of the player or of the enemy. Upgrade and
 * equipment events redraw the card at once, while inventory events pass through ItemsChange, which
 * joins them into one redraw on the next frame. Both ways end in CardUpdate, which asks FindItem
 * anew, so no item is remembered between redraws.
 */
#include "game/screens/cards/inventory/slot_controller.h"

#include "engine/base/register.h"
#include "engine/base/scope_guard.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/waits.h"
#include "game/core/attributes/tags.h"
#include "game/items/equipment/equipments_manager.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/progression/upgrades/best_weapon.h"
#include "game/progression/upgrades/upgrade_manager.h"
#include "game/ui/framework/data_view.h"

namespace game {

REGISTER(SlotController)
void SlotController::Describe(Fields<SlotController>& fields) { FIELDS(_cardView, _isPlayerEquipment, _bestWeapon); }

void SlotController::OnEnable() {
    const auto update = [this](const auto&...) { CardUpdate(); };
    WhileEnabled(_upgradeManager->OnUpgraded.Subscribe(update));
    WhileEnabled(_equipmentsManager->OnEquipmentChanged.Subscribe(update));
    WhileEnabled(_equipmentsManager->OnItemEquipped.Subscribe(update));
    WhileEnabled(_equipmentsManager->OnItemUnequipped.Subscribe(update));
    for (const auto* changed : {&_inventoriesManager->OnItemAdded, &_inventoriesManager->OnItemRemoved})
        WhileEnabled(changed->Subscribe([this](const auto&...) { StartSequence(ItemsChange()); }));
    CardUpdate();
}

// The first call sets the flag and waits, and later calls find it set and return. Five items added
// in one frame thus redraw the card once.
Task<> SlotController::ItemsChange() {
    if (std::exchange(_isUpdateDue, true)) co_return;
    // A flag that stayed set would block every later redraw for item changes.
    const ScopeGuard updated([this] { _isUpdateDue = false; });
    co_await NextFrame();
    CardUpdate();
}

void SlotController::CardUpdate() {
    const std::shared_ptr<Item> item = FindItem();
    _cardView->SetActive(item != nullptr);
    if (item) _cardView->Initialize(item);
}

std::shared_ptr<Item> SlotController::FindItem() const {
    // This branch comes before the slot is read, so a template with _bestWeapon on needs no slot
    // attribute.
    if (_bestWeapon)
        return BestWeapon::Find(_isPlayerEquipment, *_equipmentsManager, *_itemsManager, *_enemyProfileManager);
    const auto* slot = GetAttribute<StaticsTag, EquipmentAttribute>();
    if (!slot) throw std::runtime_error(GetObject().GetPath() + " names no equipment slot.");
    return _isPlayerEquipment ? _equipmentsManager->ShareEquippedItem(slot->GetType())
                              : _equipmentsManager->GetEnemyEquippedItem(slot->GetType());
}

}  // namespace game
