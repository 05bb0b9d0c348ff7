/*
 * Reads a slot button's EquipmentAttribute from its attributable, and takes the player to the
 * inventory when another button is released. For the latter, each release asks the UiManager for
 * the NewBotScreen and lets that screen open the inventory.
 */
#include "game/screens/cards/inventory/inventory_buttons.h"

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/video_player.h"
#include "game/core/attributes/tags.h"
#include "game/items/equipment/equipment_attributes.h"
#include "game/presentation/audio/audio_manager.h"
#include "game/screens/shell/new_bot_screen.h"
#include "game/ui/framework/ui_manager.h"

namespace game {

REGISTER(EquipAttributeButton)
void EquipAttributeButton::Describe(Fields<EquipAttributeButton>& fields) {
    FIELDS(_attributable, _emojiAnimation, _dataContainer);
}

const EquipmentAttribute* EquipAttributeButton::EquipAttribute() const {
    return _attributable->GetAttribute<StaticsTag, EquipmentAttribute>();
}

REGISTER(OpenInventoryButtonHandler)
void OpenInventoryButtonHandler::Describe(Fields<OpenInventoryButtonHandler>& fields) { FIELDS(_button); }

void OpenInventoryButtonHandler::OnEnable() {
    // The subscription ends with the disable, so each enable adds just one handler.
    WhileEnabled(_button->OnPointerUp.Subscribe([this] { PointerUpHandle(); }));
}

void OpenInventoryButtonHandler::PointerUpHandle() {
    auto* const tabs = _uiManager->GetUiElement<NewBotScreen>();
    // Without that screen the release does nothing and makes no sound.
    if (!tabs) return;
    // The button leaves with its screen before the click, so a ButtonClickSound beside it would never play.
    Legacy::AudioManager::Play("UI_ButtonClick");
    tabs->OpenInventory();
}

}  // namespace game
