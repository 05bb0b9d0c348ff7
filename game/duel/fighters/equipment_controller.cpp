/*
 * At the start the unit named by the character's UnitAttribute gives him its characteristics, and
 * then his slots are filled. Subclasses decide whose items are asked for and which slot holds the
 * weapon.
 */
#include "game/duel/fighters/equipment_controller.h"

#include <stdexcept>

#include "engine/base/register.h"
#include "game/core/attributes/tags.h"
#include "game/items/equipment/equipment_attributes.h"
#include "game/items/equipment/units_manager.h"

namespace game {
REGISTER(EquipmentController)

void EquipmentController::Describe(Fields<EquipmentController>& fields) { FIELDS(_unit); }

void EquipmentController::OnStart() {
    // The order matters: characteristics that came after the garments would overwrite what those
    // have added.
    SetStartStats();
    SetEquipment();
}

void EquipmentController::SetStartStats() {
    const UnitData* data = _unitsManager->GetUnitData(_unit->GetValue<ParametersTag, UnitAttribute>().Id());
    if (!data) throw std::runtime_error("the UnitAttribute of the character names no unit");
    // Copies are added, so that a change to this fighter's values doesn't reach the shared unit
    // data.
    for (const auto& characteristic : data->GetAttributes<CharacteristicsTag>())
        _unit->AddAttribute(TypeOf<CharacteristicsTag>(), characteristic->CopyInstance());
}

const Type& EquipmentController::GetWeaponSlot() const { return TypeOf<MainWeaponAttribute>(); }

void EquipmentController::SetEquipment() {
    // The slot serves twice, as the question for the item id and as the attribute that receives
    // it.
    for (const Type* slot : {&GetWeaponSlot(), &HairAttribute::type, &FaceAttribute::type, &ChestAttribute::type,
                             &PantsAttribute::type, &BootsAttribute::type})
        SetSlot(*slot, GetEquippedItemId(*slot));
}

void EquipmentController::SetSlot(const Type& slot, int32_t itemId) {
    if (Attribute* attribute = _unit->GetAttribute(TypeOf<EquipmentsTag>(), slot))
        static_cast<EquipmentAttribute*>(attribute)->UpdateValue(itemId);
}

}  // namespace game
