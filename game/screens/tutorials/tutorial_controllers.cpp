/*
 * Passes sequences and steps of tutorials that the player's state has made pointless, and hides an
 * arrow that has served. Each component acts when it is enabled: it reads the worn equipment or
 * the coins and reports to the tutorial manager, or subscribes to an event. The weapon controller
 * does both, since its sequence may also start later. Completion is asked for first, so a finished
 * sequence isn't completed again.
 */
#include "game/screens/tutorials/tutorial_controllers.h"

#include <algorithm>

#include "engine/base/register.h"
#include "engine/tasks/waits.h"
#include "game/core/attributes/tags.h"
#include "game/core/ids/constants.h"
#include "game/duel/opponents/hiding_bot.h"
#include "game/items/equipment/equipments_manager.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/items/item_attributes.h"
#include "game/items/items_manager.h"
#include "game/screens/cards/inventory/new_inventory_screen.h"
#include "game/tutorial/tutorial_manager.h"
#include "game/ui/framework/ui_manager.h"

namespace game {

REGISTER(WeaponEquipTutorialController)
void WeaponEquipTutorialController::Describe(Fields<WeaponEquipTutorialController>& fields) {
    FIELDS(_tutorialsSequenceId, _firstTutorialStep, _itemType);
}

void WeaponEquipTutorialController::OnEnable() {
    // Deals with a weapon that is already worn, before any start of a sequence is heard.
    Check();
    WhileEnabled(_tutorialManager->OnSequenceStarted.Subscribe(
        [this](const std::string& sequenceId) { OnSequenceStarted(sequenceId).Forget(); }));
}

// True means that this very call completed the sequence. If it was completed earlier, the answer
// is false even with a fitting weapon. An id of 0 stands for an empty slot.
bool WeaponEquipTutorialController::Check() {
    for (const Type* slot :
         {&TypeOf<MainWeaponAttribute>(), &TypeOf<ShotgunWeaponAttribute>(), &TypeOf<RocketWeaponAttribute>()}) {
        const int32_t weaponId = _equipmentsManager->GetEquippedItemId(*slot);
        if (weaponId != 0 && TryCompleteSequence(weaponId)) return true;
    }
    return false;
}

bool WeaponEquipTutorialController::TryCompleteSequence(int32_t weaponId) {
    const ItemData* weapon = _itemManager->GetItemData(weaponId);
    const auto* type = weapon ? weapon->GetAttribute<StaticsTag, EquipmentTypeAttribute>() : nullptr;
    // The types are compared by address, so only exactly the same type fits. An unknown item, one
    // without the attribute or an unset _itemType ends here too.
    if (!_itemType || !type || &type->GetType() != &_itemType->GetType()) return false;
    if (_tutorialManager->IsTutorialSequenceCompleted(_tutorialsSequenceId)) return false;
    _tutorialManager->CompleteTutorialSequence(_tutorialsSequenceId);
    return true;
}

// The id is taken by value because the coroutine goes on after the event's handler has returned,
// when a reference could be dangling.
Task<> WeaponEquipTutorialController::OnSequenceStarted(std::string sequenceId) {
    constexpr float SkipSeconds = 1;
    if (_tutorialManager->IsTutorialSequenceCompleted(_tutorialsSequenceId)) co_return;
    const auto* inventory = _uiManager->GetUiElement<NewInventoryScreen>();
    // Only the end of the id has to match, so a started "a_b" fits a configured "b".
    if (!sequenceId.ends_with(_tutorialsSequenceId) || !inventory || !inventory->GetObject().IsActive()) co_return;
    co_await Seconds(SkipSeconds);
    _tutorialManager->CompleteTutorialStep(_firstTutorialStep);
}

REGISTER(GlobalUpgradeEquipTutorialController)
void GlobalUpgradeEquipTutorialController::Describe(Fields<GlobalUpgradeEquipTutorialController>& fields) {
    FIELDS(_tutorialsSequenceIds);
}

void GlobalUpgradeEquipTutorialController::OnEnable() {
    // One garment in any of the three slots is enough to pass all the listed sequences.
    const auto isWorn = [this](const Type& slot) { return _equipmentsManager->GetEquippedItemId(slot) != 0; };
    if (!isWorn(TypeOf<BootsAttribute>()) && !isWorn(TypeOf<ChestAttribute>()) && !isWorn(TypeOf<PantsAttribute>()))
        return;
    for (const std::string& sequenceId : _tutorialsSequenceIds)
        if (!_tutorialManager->IsTutorialSequenceCompleted(sequenceId))
            _tutorialManager->CompleteTutorialSequence(sequenceId);
}

REGISTER(UpgradeEquipTutorialController)
void UpgradeEquipTutorialController::Describe(Fields<UpgradeEquipTutorialController>& fields) {
    FIELDS(_tutorialSequence, _upgradeTutorialStep, _waitTutorialStep);
}

// The coins are read once, on enabling. A player with 99 skips both steps, while one with 100
// keeps them. Both have to end together, or the tutorial would wait for an upgrade that was never
// made.
void UpgradeEquipTutorialController::OnEnable() {
    constexpr int32_t CoinsForUpgrade = 100;
    if (_tutorialManager->IsTutorialSequenceCompleted(_tutorialSequence)) return;
    if (_inventoriesManager->GetItemAmount(Constants::SoftCurrencyId) >= CoinsForUpgrade) return;
    _tutorialManager->CompleteTutorialStep(_upgradeTutorialStep);
    _tutorialManager->CompleteTutorialStep(_waitTutorialStep);
}

REGISTER(EnemyArrowTutorialController)
void EnemyArrowTutorialController::Describe(Fields<EnemyArrowTutorialController>& fields) {
    FIELDS(_guideBotHiding, _tutorialAttow);
}

void EnemyArrowTutorialController::OnEnable() {
    // Any hit hides the arrow, whatever the arguments say, and nothing here shows it again.
    WhileEnabled(_guideBotHiding->GotHit.Subscribe(
        [this](bool, int32_t, HealthAttribute*) { _tutorialAttow->SetActive(false); }));
}

}  // namespace game
