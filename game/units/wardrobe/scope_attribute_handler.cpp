/*
 * Carries the equipped scope over to the weapon. At its start the controller writes the id of the
 * equipped scope to the device, and the handler, which is bound to ScopeAttribute, copies the
 * scope item's aim stability to the object that wears it.
 */
#include "game/units/wardrobe/scope_attribute_handler.h"

#include "engine/base/register.h"
#include "game/combat/combat_attributes.h"
#include "game/core/tags.h"
#include "game/items/equipments_manager.h"
#include "game/items/items_config.h"
#include "game/units/device.h"

namespace game {
REGISTER(ScopeAttributeHandler)
REGISTER(WeaponEquipmentController)

ScopeAttributeHandler::ScopeAttributeHandler() : LookAttributeHandler(TypeOf<ScopeAttribute>()) {}

void ScopeAttributeHandler::PutOn() {
    if (!_currentItemData) return;
    // The target need not have the attribute beforehand, since GetOrAddAttribute creates it.
    if (const auto* stability = _currentItemData->GetAttribute<CharacteristicsTag, AimStabilityAttribute>())
        _attributable->GetOrAddAttribute<CharacteristicsTag, AimStabilityAttribute>().SetInstance(*stability);
}

void WeaponEquipmentController::Describe(Fields<WeaponEquipmentController>& fields) {
    fields("_device", &WeaponEquipmentController::_device);
}

void WeaponEquipmentController::OnStart() {
    _device->SetValue<EquipmentsTag, ScopeAttribute>(_equipmentsManager->GetEquippedItemId(TypeOf<ScopeAttribute>()));
}

}  // namespace game
