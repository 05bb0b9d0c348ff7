#pragma once
#include "game/core/attributes/attribute_handler.h"
#include "game/units/devices/device.h"

namespace game {

// Gives a unit the device into its hands that its DeviceAttribute names, and takes the last one away before.
class DeviceAttributeHandler : public AttributeHandler {
    REFLECTED(DeviceAttributeHandler, AttributeHandler)
protected:
    void OnEnable() override;
    void OnDisable() override { Hold(nullptr); }

private:
    void Hold(Device* device);

    Ref<Device> _activeDevice;
};

}  // namespace game
