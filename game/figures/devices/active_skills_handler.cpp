/*
 * Keeps a map of spawned devices in step with the item ids in ActiveSkillsAttribute. Enabling
 * subscribes to additions and removals, then spawns devices for the ids already there, one after
 * another. A device enters the map only when its spawn has finished. Disabling releases the mapped
 * devices, and one that arrives later goes back to the factory.
 */
#include "game/figures/devices/active_skills_handler.h"

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "game/combat/active_skills_attribute.h"
#include "game/figures/devices/devices_factory.h"
#include "game/figures/effects.h"
#include "game/services/factories/factories_manager.h"

namespace game {

REGISTER(ActiveSkillsHandler)
void ActiveSkillsHandler::Describe(Fields<ActiveSkillsHandler>& fields) { FIELDS(_skillsContainer); }

void ActiveSkillsHandler::Construct(FactoriesManager& factories) {
    _devicesFactory = &factories.GetFactory<DevicesFactory>();
}

void ActiveSkillsHandler::OnEnable() {
    AttributeHandler::OnEnable();
    const auto& skills = *RequireAttribute<VariablesTag, ActiveSkillsAttribute>(*_attributable);
    WhileEnabled(skills.OnValueAdded.Subscribe([this](int32_t itemId) { HandleSkillAdding(itemId).Forget(); }));
    WhileEnabled(skills.OnValueRemoved.Subscribe([this](int32_t itemId) { HandleSkillRemoving(itemId); }));
    // The ids are copied, since the attribute's own collection can change while the spawns are
    // awaited.
    AddSkills({skills.Value().begin(), skills.Value().end()}, UntilDisabled()).Forget();
}

void ActiveSkillsHandler::OnDisable() {
    // Releasing only reads the map, so the loop stays valid; the entries go afterwards.
    for (const auto& [itemId, device] : _activeSkillDevices) ReleaseSkillDevice(itemId);
    _activeSkillDevices = {};
}

Task<> ActiveSkillsHandler::AddSkills(std::vector<int32_t> itemIds, CancelToken untilDisabled) {
    for (const int32_t itemId : itemIds) {
        untilDisabled.Check();
        co_await HandleSkillAdding(itemId);
    }
}

Task<Device*> ActiveSkillsHandler::InitializeSkillDevice(int32_t itemId) {
    // Taken before the wait, the token belongs to the enabling that asked for the device, even if
    // the handler is enabled again meanwhile.
    const CancelToken untilDisabled = UntilDisabled();
    Device* device = co_await _devicesFactory->SpawnDevice(itemId, _skillsContainer.Get());
    // The exchange leaves null behind, so the device is neither activated below nor stored by
    // HandleSkillAdding.
    if (untilDisabled.IsCancelled()) _devicesFactory->ReleaseDevice(std::exchange(device, nullptr));
    if (device) device->Activate(*_attributable);
    co_return device;
}

Task<> ActiveSkillsHandler::HandleSkillAdding(int32_t itemId) {
    if (Device* device = co_await InitializeSkillDevice(itemId)) _activeSkillDevices[itemId] = device;
}

void ActiveSkillsHandler::HandleSkillRemoving(int32_t itemId) {
    ReleaseSkillDevice(itemId);
    _activeSkillDevices.Remove(itemId);
}

void ActiveSkillsHandler::ReleaseSkillDevice(int32_t itemId) {
    const Ref<Device>* device = _activeSkillDevices.Find(itemId);
    if (!device || !*device) return;
    (*device)->Deactivate();
    (*device)->Release();
}

}  // namespace game
