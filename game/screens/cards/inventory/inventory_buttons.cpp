#include "game/screens/cards/inventory/inventory_buttons.h"

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/video_player.h"
#include "game/core/attributes/tags.h"
#include "game/items/equipment/equipment_attributes.h"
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
    WhileEnabled(_button->OnPointerUp.Subscribe([this] { PointerUpHandle(); }));
}

void OpenInventoryButtonHandler::PointerUpHandle() {
    if (auto* tabs = _uiManager->GetUiElement<NewBotScreen>()) tabs->OpenInventory();
}

}  // namespace game
