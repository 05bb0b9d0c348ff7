#pragma once
#include "game/core/attributes/attribute_handler.h"
#include "game/figures/devices/device.h"

namespace game {

// The handler keeps the device in a unit's DeviceAttribute activated, with the unit as its owner.
class DeviceAttributeHandler : public AttributeHandler {
    REFLECTED(DeviceAttributeHandler, AttributeHandler)
protected:
    void OnEnable() override;
    void OnDisable() override { HandleAttributeAdding(nullptr); }

    using AttributeHandler::HandleAttributeAdding;
    // Receives the device that the unit holds now, or none. The one before it is deactivated first.
    virtual void HandleAttributeAdding(Device* device);

private:
    Ref<Device> _activeDevice;
};

}  // namespace game
