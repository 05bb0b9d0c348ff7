/*
 * Serves a unit's requests by calling the matching operation of its device or, for an attack, by
 * switching on its hit volume. The three device handlers never wait, so their request is already
 * removed when the addition that brought it is over.
 */
#include "game/samples/framework/requests/unit_request_handlers.h"

#include "engine/base/log.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/waits.h"
#include "game/figures/devices/device.h"

namespace game {

REGISTER(UseAttributeHandler)
REGISTER(RefreshAttributeHandler)
REGISTER(ExtraUseAttributeHandler)
REGISTER(UnitAttackAttributeHandler)

// A unit whose DeviceAttributeHandler is off has a device, but doesn't hold it.
static void PassOn(const IAttributable& unit, void (Device::*operation)()) {
    // A missing device is logged, while one that nobody holds is skipped in silence.
    const Ref<Device> device = unit.GetValue<VariablesTag, DeviceAttribute>();
    if (!device)
        Log::Error("Device does not exist!");
    else if (device->Owner())
        (*device.*operation)();
}

Task<> UseAttributeHandler::CarryOut() { co_return PassOn(*_attributable, &Device::Use); }
Task<> RefreshAttributeHandler::CarryOut() { co_return PassOn(*_attributable, &Device::Refresh); }
Task<> ExtraUseAttributeHandler::CarryOut() { co_return PassOn(*_attributable, &Device::AlternativeUse); }

void UnitAttackAttributeHandler::Describe(Fields<UnitAttackAttributeHandler>& fields) { FIELDS(_hitbox); }

Task<> UnitAttackAttributeHandler::CarryOut() {
    _hitbox->SetActive(true);
    // The wait takes no token, so disabling the handler doesn't cancel it before the hitbox is
    // switched off.
    co_await NextFrame();
    _hitbox->SetActive(false);
}

}  // namespace game
