/*
 * Activates the device in the unit's DeviceAttribute for this unit, and deactivates the one before
 * it when the value changes.
 */
#include "game/figures/devices/device_attribute_handler.h"

#include "engine/base/register.h"
#include "game/core/attributes/tags.h"

namespace game {
REGISTER(DeviceAttributeHandler)

void DeviceAttributeHandler::OnEnable() {
    AttributeHandler::OnEnable();
    const auto& held = _attributable->GetOrAddAttribute<VariablesTag, DeviceAttribute>();
    WhileEnabled(
        held.OnValueChanged.Subscribe([this](const Ref<Device>& device) { HandleAttributeAdding(device.Get()); }));
    // The event reports only later changes, so a device that is already held is taken up here.
    HandleAttributeAdding(held.Value().Get());
}

void DeviceAttributeHandler::HandleAttributeAdding(Device* device) {
    if (_activeDevice == device) return;
    if (_activeDevice) _activeDevice->Deactivate();
    _activeDevice = device;
    if (device) device->Activate(*_attributable);
}

}  // namespace game
