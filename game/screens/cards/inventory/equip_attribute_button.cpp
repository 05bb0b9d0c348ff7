/*
 * Finds the equipment slot of a button by asking its attributable for an EquipmentAttribute at
 * each call; the result isn't cached, so it reflects the attributable's present state.
 */
#include "game/screens/cards/inventory/equip_attribute_button.h"

#include "engine/base/register.h"
#include "engine/ui/video_player.h"
#include "game/core/attributes/tags.h"
#include "game/items/equipment/equipment_attributes.h"

namespace game {

REGISTER(EquipAttributeButton)
void EquipAttributeButton::Describe(Fields<EquipAttributeButton>& fields) {
    FIELDS(_attributable, _emojiAnimation, _dataContainer);
}

const EquipmentAttribute* EquipAttributeButton::EquipAttribute() const {
    return _attributable->GetAttribute<StaticsTag, EquipmentAttribute>();
}

}  // namespace game
