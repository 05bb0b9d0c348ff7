/*
 * Keeps the handlers in one instance taken from the application's container and asks them afresh
 * each time.
 */
#include "game/ui/loading/equipment_readiness.h"

#include <algorithm>

#include "engine/application.h"
#include "engine/base/register.h"
#include "engine/scene/container.h"

namespace game {

REGISTER(EquipmentReadiness)

EquipmentReadiness& EquipmentReadiness::Current() {
    return Application::Current().container->GetOrRegister<EquipmentReadiness>();
}

void EquipmentReadiness::Register(IEquipmentReadiness& handler) {
    // Removed first, so a handler stands in the list once however often it registers.
    Unregister(handler);
    Current()._handlers.push_back(&handler);
}
void EquipmentReadiness::Unregister(IEquipmentReadiness& handler) { std::erase(Current()._handlers, &handler); }

bool EquipmentReadiness::AreReady() {
    // With no handlers this is true, so a caller that needs at least one also asks HasHandlers.
    return std::ranges::all_of(Current()._handlers, [](const auto* handler) { return handler->IsReady(); });
}

}  // namespace game
