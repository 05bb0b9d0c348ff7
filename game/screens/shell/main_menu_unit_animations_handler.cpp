/*
 * Poses the player's figure in the menu and places its weapon. Equipped items, shown screens and
 * the customization window lead to Pose, which sets the weapon's visibility and the animation type
 * before it fires the trigger. The type comes from the last weapon that had one, so a weapon has
 * to be taken before the pose that goes with it.
 */
#include "game/screens/shell/main_menu_unit_animations_handler.h"

#include "engine/animation/animator.h"
#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "game/core/attributes/common_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/figures/animator_events_listener.h"
#include "game/items/equipment/equipments_manager.h"
#include "game/items/items_manager.h"
#include "game/screens/shell/menu_events.h"
#include "game/services/events/events_manager.h"
#include "game/ui/framework/ui_manager.h"

namespace game {

REGISTER(MenuFigurePose)
void MenuFigurePose::Describe(Fields<MenuFigurePose>& fields) { FIELDS(Trigger); }

REGISTER(MainMenuUnitAnimationsHandler)
void MainMenuUnitAnimationsHandler::Describe(Fields<MainMenuUnitAnimationsHandler>& fields) {
    FIELDS(_animator, _animatorEventsListener, _weaponContainer, _weaponType1Position, _weaponType1Rotation);
    FIELDS(_weaponType2Position, _weaponType2Rotation, _garmentPoses);
}

void MainMenuUnitAnimationsHandler::OnCreate() {
    TakeWeapon(_equipmentsManager->GetEquippedItemId(TypeOf<FakeWeaponAttribute>()));
    Pose("Menu");
    WhileAlive(_equipmentsManager->OnItemEquipped.Subscribe(
        [this](const EquipmentAttribute& slot, bool) { ShowEquipped(slot); }));
    WhileAlive(_uiManager->OnScreenShowed.Subscribe([this](const AbstractScreen* screen) {
        if (screen) ShowScreen(*screen);
    }));
    WhileAlive(_eventsManager->Subscribe<OpenCustomizationWindowEvent>(
        [this](const auto& event) { event.IsOpen ? Pose("Customization", false) : Pose("Inventory"); }));
    WhileAlive(_animatorEventsListener->OnEventReceived.Subscribe([this](const std::string& text) {
        // Poses without a weapon hide it, and this text from the animation brings it back.
        if (text == "On") _weaponContainer->SetActive(true);
    }));
}

void MainMenuUnitAnimationsHandler::ShowScreen(const AbstractScreen& screen) {
    const auto* pose = screen.GetObject().GetComponent<MenuFigurePose>();
    // Types are compared, not objects. A screen without a pose isn't remembered, so closing it and
    // showing the previous screen again leaves the figure as it is.
    if (!pose || _screen == &screen.GetType()) return;
    _screen = &screen.GetType();
    _animator->ResetTrigger("Inventory");  // The looks ask for it when they close, which may be in the same frame.
    if (!pose->Trigger.empty()) Pose(pose->Trigger);
}

void MainMenuUnitAnimationsHandler::ShowEquipped(const EquipmentAttribute& slot) {
    if (Is<WeaponAttribute>(&slot)) {
        const bool isTaken = !Is<FakeWeaponAttribute>(&slot);  // otherwise he only shows another one
        // Needed here because the branch may end without a call of Pose, which would otherwise
        // show the weapon.
        _weaponContainer->SetActive(true);
        TakeWeapon(slot.Value());
        // After a taken weapon the flag is set, so one shown right after it changes only the
        // weapon and lets the running pose go on. That clears the flag, and the next one shown
        // asks for "Inventory" again.
        if (isTaken || !_showWeaponAnimation) Pose("Inventory");
        if (isTaken) Pose("Weapon");
        _showWeaponAnimation = isTaken;
    } else if (const std::string* pose = _garmentPoses.Find(&slot.GetType())) {
        // Slots without an entry in the map leave the pose alone.
        Pose(*pose, false);
    }
}

void MainMenuUnitAnimationsHandler::TakeWeapon(int32_t itemId) {
    const ItemData* weapon = _itemsManager->GetItemData(itemId);
    const auto* type = weapon ? weapon->GetAttribute<StaticsTag, WeaponAnimationAttribute>() : nullptr;
    // An unknown item, or one without the attribute, keeps the previous type, which is 1 at first.
    if (type) _animationType = type->Value();
    // Types 1 and 4 use the first placement, and every other value, such as 2, the second.
    const bool isBeforeHim = _animationType == 1 || _animationType == 4;
    Transform& hand = _weaponContainer->GetTransform();
    hand.SetLocalPosition(isBeforeHim ? _weaponType1Position : _weaponType2Position);
    hand.SetLocalEulerAngles(isBeforeHim ? _weaponType1Rotation : _weaponType2Rotation);
}

void MainMenuUnitAnimationsHandler::Pose(const std::string& trigger, bool withWeapon) {
    _weaponContainer->SetActive(withWeapon);
    _animator->SetInt("Type", _animationType);
    _animator->SetTrigger(trigger);
}

}  // namespace game
