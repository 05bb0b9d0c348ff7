#include "game/figures/wardrobe/equipment_attribute_handler.h"

#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/tasks/waits.h"
#include "game/core/attributes/tags.h"
#include "game/items/equipment/equipment_attributes.h"
#include "game/items/items_manager.h"

namespace game {
REGISTER(EquipmentAttributeHandler)

void EquipmentAttributeHandler::OnEnable() {
    EquipmentReadiness::Register(*this);
    AttributeHandler::OnEnable();
    _equipmentAttribute = static_cast<EquipmentAttribute*>(_attributable->GetAttribute(TypeOf<EquipmentsTag>(), _slot));
    WhileEnabled(
        _equipmentAttribute->OnChanged.Subscribe([this](const Attribute& slot) { OnEquipmentAttributeChanged(slot); }));
    Follow(true).Forget();
}

void EquipmentAttributeHandler::OnDisable() { EquipmentReadiness::Unregister(*this); }

void EquipmentAttributeHandler::OnEquipmentAttributeChanged(const Attribute&) { Follow(false).Forget(); }

Task<> EquipmentAttributeHandler::UpdateEquipment() {
    _lastItemData = std::exchange(_currentItemData, _itemsManager->GetItemData(_equipmentAttribute->Value()));
    co_return;
}

// Equipping empties a slot before it fills it: what counts is what the slot holds a frame later.
Task<> EquipmentAttributeHandler::Follow(bool atOnce) {
    _hasChanged = true;
    if (_isEquipmentSpawning) co_return;  // the update that runs will see it
    _isEquipmentSpawning = true;
    const std::unique_ptr<bool, void (*)(bool*)> ready(&_isEquipmentSpawning,
                                                       [](bool* spawning) { *spawning = false; });
    if (!atOnce) co_await NextFrame();
    while (_hasChanged && IsActiveAndEnabled()) {
        _hasChanged = false;
        _hasFailed = true;
        try {
            co_await UpdateEquipment();
            _hasFailed = false;
        } catch (const std::exception&) {
            // The loop goes on, because the slot may have changed again during the failed update.
            Log::Exception("The slot " + std::string(_slot.name) + " can't show its item");
        }
    }
}

}  // namespace game
