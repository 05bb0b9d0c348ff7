/*
 * Fills the slots of the emoji panel and sends what they hold. Both kinds of slot load their card
 * when they are enabled, and on a tap pass the item's id to the events manager and then have the
 * panel closed. They differ in the source of the item: one looks it up in the equipment, the other
 * has it set in its fields.
 */
#include "game/duel/emojis/emoji_slots.h"

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "game/core/attributes/tags.h"
#include "game/duel/emojis/gameplay_emoji_controller.h"
#include "game/items/equipment/equipments_manager.h"
#include "game/items/item.h"
#include "game/items/items_config.h"
#include "game/progression/gameplay_events/gameplay_events_manager.h"
#include "game/ui/buttons/button.h"
#include "game/ui/framework/data_view.h"

namespace game {

REGISTER(GameplayEmojiSlotController)
void GameplayEmojiSlotController::Describe(Fields<GameplayEmojiSlotController>& fields) {
    FIELDS(_cardView, _gameplayEmojiController, _activateButton, _isPlayerEquipment);
}

void GameplayEmojiSlotController::OnEnable() {
    WhileEnabled(_activateButton->OnButtonClick.Subscribe([this](Button&) { ButtonClick(); }));
    // The equipment is read only here, so a change made while the slot is enabled shows after the
    // next enabling.
    CardUpdate();
}

void GameplayEmojiSlotController::CardUpdate() {
    // The concrete type of the attribute is the key under which the equipment is looked up; its
    // contents are not read here.
    const auto* slot = GetAttribute<StaticsTag, EquipmentAttribute>();
    if (!slot) throw std::runtime_error(GetObject().GetPath() + " names no emoji slot.");
    _equipmentItemCard = _isPlayerEquipment ? _equipmentsManager->ShareEquippedItem(slot->GetType())
                                            : _equipmentsManager->GetEnemyEquippedItem(slot->GetType());
    // An empty slot hides its card, and Initialize is skipped because there is no item to show.
    _cardView->SetActive(_equipmentItemCard != nullptr);
    if (_equipmentItemCard) _cardView->Initialize(_equipmentItemCard);
}

void GameplayEmojiSlotController::ButtonClick() {
    // The panel stays open after a tap on an empty slot.
    if (!_equipmentItemCard) return;
    _gameplayEventsManager->PlayEmoji(GameplayEventType::PlayerAnimationEmoji, _equipmentItemCard->Id());
    _gameplayEmojiController->CloseEmoji();
}

REGISTER(GameplayTextEmojiSlotController)
void GameplayTextEmojiSlotController::Describe(Fields<GameplayTextEmojiSlotController>& fields) {
    FIELDS(_cardView, _emojiData, _gameplayEmojiController, _activateButton);
}

void GameplayTextEmojiSlotController::OnEnable() {
    WhileEnabled(_activateButton->OnButtonClick.Subscribe([this](Button&) { ButtonClick(); }));
    CardUpdate();
}

// There is no empty state here: _emojiData must be set, since both this method and the tap use it
// unchecked.
void GameplayTextEmojiSlotController::CardUpdate() { _cardView->Initialize(_emojiData.Get()); }

void GameplayTextEmojiSlotController::ButtonClick() {
    _gameplayEventsManager->PlayEmoji(GameplayEventType::PlayerTextEmoji, _emojiData->Id());
    _gameplayEmojiController->CloseEmoji();
}

}  // namespace game
