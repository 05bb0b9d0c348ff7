#include "game/figures/wardrobe/scope_attribute_handler.h"

#include "engine/base/register.h"
#include "engine/tasks/waits.h"
#include "game/combat/combat_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/figures/devices/device.h"
#include "game/items/equipment/equipments_manager.h"
#include "game/items/items_config.h"

namespace game {
REGISTER(ScopeAttributeHandler)
REGISTER(WeaponEquipmentController)

ScopeAttributeHandler::ScopeAttributeHandler() : GarmentAttributeHandler(TypeOf<ScopeAttribute>()) {}

// A weapon from the pool is enabled before the factory gives it the values of its item again. So the scope takes its
// own values off when the weapon is put away, and UpdateEquipment adds them a frame after the weapon is back.
void ScopeAttributeHandler::OnDisable() {
    GarmentAttributeHandler::OnDisable();
    RemoveStats();
}

Task<> ScopeAttributeHandler::UpdateEquipment() {
    // Here this is still the item of the last update: the weapon has had a scope before, and may come from the pool.
    if (_currentItemData) co_await NextFrame();
    if (!IsActiveAndEnabled()) co_return;
    co_await GarmentAttributeHandler::UpdateEquipment();
    if (!_currentItemData) co_return;
    if (const auto* stability = _currentItemData->GetAttribute<CharacteristicsTag, AimStabilityAttribute>())
        _attributable->GetOrAddAttribute<CharacteristicsTag, AimStabilityAttribute>().SetInstance(*stability);
}

void WeaponEquipmentController::Describe(Fields<WeaponEquipmentController>& fields) { FIELDS(_device); }

void WeaponEquipmentController::OnStart() {
    _device->SetValue<EquipmentsTag, ScopeAttribute>(_equipmentsManager->GetEquippedItemId(TypeOf<ScopeAttribute>()));
}

}  // namespace game
