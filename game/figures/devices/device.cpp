/*
 * Sets a device's owner, tells the listeners, and keeps its object active only while there is an
 * owner.
 */
#include "game/figures/devices/device.h"

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"

namespace game {

REGISTER(Device)
REGISTER(UsableDevice)
REGISTER(DeviceAttribute)

void UsableDevice::SetOwner(IAttributable* owner) {
    _ownerAttributable = owner;
    // Listeners already read the new owner here, while the object's active state is still the old
    // one.
    OnOwnerChanged.Raise(*this);
    GetObject().SetActive(owner != nullptr);
}

}  // namespace game
