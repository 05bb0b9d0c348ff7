/*
 * Switches between the inventory and customization panels, and runs the mode in which the player
 * picks a slot for an item. StartEquip keeps the item's id, subscribes to the slot buttons and to
 * pointer releases, and shows the buttons. The mode ends either in Close, which puts everything
 * back, or in EquipItem, which flies the item to the slot, equips it and plays its video.
 * _whileChoosing holds the mode's subscriptions and is emptied on each way out, so one choice is
 * taken only once.
 */
#include "game/screens/cards/inventory/new_inventory_screen.h"

#include "engine/animation/clip_player.h"
#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/waits.h"
#include "engine/tween/transform_tweens.h"
#include "engine/ui/video_player.h"
#include "game/core/attributes/reference_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/items/equipment/equipments_manager.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/items/items_manager.h"
#include "game/screens/cards/inventory/equip_attribute_button.h"
#include "game/services/touch/input_manager.h"
#include "game/tutorial/tutor_screen.h"

namespace game {

REGISTER(NewInventoryScreen)
void NewInventoryScreen::Describe(Fields<NewInventoryScreen>& fields) {
    FIELDS(_weaponEquipButtons, _weaponEquipAnimations, _weaponEquipPanel, _weaponView, _weaponMoveView);
    FIELDS(_customizationButton, _inventoryButton, _customizationPanel, _inventoryPanel);
}

void NewInventoryScreen::OnEnable() {
    AbstractScreen::OnEnable();
    _customizationButton->SetActive(true);
    CloseCustomization();
    OnClick(_customizationButton, &NewInventoryScreen::OpenCustomization);
    OnClick(_inventoryButton, &NewInventoryScreen::CloseCustomization);
    // EquipItem hides a container and shows a video over several waits. If the screen was left in
    // between, this brings the slots back to their resting state.
    ResetSlots(false);
    HideEquipMode();
}

void NewInventoryScreen::OnDisable() {
    AbstractScreen::OnDisable();
    for (const auto& button : _weaponEquipButtons) button->SetActive(false);
    _whileChoosing = {};
}

void NewInventoryScreen::OpenCustomization() {
    _customizationPanel->SetActive(true);
    _inventoryPanel->SetActive(false);
}

void NewInventoryScreen::CloseCustomization() {
    _customizationPanel->SetActive(false);
    _inventoryPanel->SetActive(true);
}

// ---- equip mode

void NewInventoryScreen::StartEquip(const EquipmentTypeAttribute&, int32_t itemId) {
    // Drops the handlers of an earlier call; otherwise one tap on a slot would start EquipItem
    // twice.
    _whileChoosing = {};
    for (const auto& button : _weaponEquipButtons)
        _whileChoosing.Add(button->OnButtonClick.Subscribe([this, button](Button&) { EquipItem(*button).Forget(); }));
    _itemId = itemId;
    // If "Equip" was tapped in series 7, releases that still belong to series 7 are ignored by
    // Close, and one from series 8 can end the mode.
    _openingTaps = _inputManager->GetSeries().number;
    _whileChoosing.Add(_inputManager->OnPointerUp.Subscribe([this](const InputData& data) { Close(data); }));

    _weaponView->Initialize(_inventoriesManager->ShareItem(itemId));
    _weaponEquipPanel->SetActive(true);
    ResetSlots(true);
    for (const auto& animation : _weaponEquipAnimations) animation->Play();
}

void NewInventoryScreen::Close(const InputData& data) {
    if (_inputManager->GetSeries().number == _openingTaps) return;  // the second tap of a double tap on "Equip"
    // A release on a slot button is left to its click handler. Closing here would drop that
    // subscription before the click arrives.
    for (const auto& button : _weaponEquipButtons)
        if (data.interactable.Get() == button.Get()) return;
    // Taps on the tutorial's own controls keep the mode open. A release over no control at all
    // goes on and closes it.
    if (data.interactable && data.interactable->GetObject().GetComponentInParents<TutorScreen>()) return;
    _whileChoosing = {};
    ResetSlots(false);
    HideEquipMode();
}

Task<> NewInventoryScreen::EquipItem(EquipAttributeButton& button) {
    constexpr float FlightSeconds = 0.5f;
    // This goes before the first wait, so that a tap during the flight can neither start a second
    // one nor close the mode.
    _whileChoosing = {};
    Transform& flying = _weaponMoveView->GetTransform();
    _weaponMoveView->Initialize(_inventoriesManager->ShareItem(_itemId));
    // The flying copy is placed over the shown item before it is activated, so it doesn't appear
    // at the end of its last flight.
    flying.SetPosition(_weaponView->GetTransform().GetPosition());
    _weaponMoveView->SetActive(true);
    MoveTo(flying, button.GetTransform().GetPosition(), FlightSeconds).With(Ease::InOutCubic);
    StopAnimations();

    const ItemData* item = _itemsManager->GetItemData(_itemId);
    VideoPlayer& player = *button.EmojiAnimation();
    // The video is prepared during the half second of flight, to be ready when the item lands. An
    // item without data gets no clip.
    player.SetClip(item ? item->GetValue<StaticsTag, VideoAttribute>().Get() : nullptr);
    player.Clear();
    player.Prepare();
    co_await Seconds(FlightSeconds);

    _weaponMoveView->SetActive(false);
    // The item is equipped only on landing, so the slot doesn't show it while it is still in the
    // air.
    _equipmentsManager->EquipItem(*button.EquipAttribute(), _itemId);
    _weaponEquipPanel->SetActive(false);
    player.GetObject().SetActive(true);
    player.Play();
    co_await Seconds(0.2);

    // The container stays for the video's first 0.2 seconds, so the slot isn't empty while
    // playback starts. It returns when the video has ended.
    button.Container()->SetActive(false);
    for (const auto& each : _weaponEquipButtons) each->SetActive(false);
    co_await WaitVideoEnd(player);
    player.GetObject().SetActive(false);
    button.Container()->SetActive(true);
}

// A video that is missing has ended, and so has one whose screen was left.
Task<> NewInventoryScreen::WaitVideoEnd(VideoPlayer& player) {
    if (player.IsActiveAndEnabled()) co_await player.WaitForEnd();
}

void NewInventoryScreen::ResetSlots(bool showsButtons) {
    for (const auto& button : _weaponEquipButtons) {
        button->SetActive(showsButtons);
        button->EmojiAnimation()->GetObject().SetActive(false);
        button->Container()->SetActive(true);
    }
}

void NewInventoryScreen::HideEquipMode() {
    StopAnimations();
    _weaponEquipPanel->SetActive(false);
    _weaponMoveView->SetActive(false);
}

void NewInventoryScreen::StopAnimations() {
    for (const auto& animation : _weaponEquipAnimations) {
        animation->Stop();
        // Stopping a clip can leave the button at the size and angle of that moment, so both are
        // set back to neutral.
        animation->GetTransform().SetLocalScale(vec3(1));
        animation->GetTransform().SetLocalEulerAngles(vec3(0));
    }
}

}  // namespace game
