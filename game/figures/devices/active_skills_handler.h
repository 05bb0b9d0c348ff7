#pragma once

#include "engine/base/map.h"
#include "game/core/attributes/attribute_handler.h"

namespace game {

class Device;
class DevicesFactory;
class FactoriesManager;

// The handler keeps one device for each skill in a unit's ActiveSkillsAttribute. The unit holds them all beside its
// weapon, and each acts by its own rules.
class ActiveSkillsHandler : public AttributeHandler {
    REFLECTED(ActiveSkillsHandler, AttributeHandler)
    static void Describe(Fields<ActiveSkillsHandler>& fields);

public:
    // Returns none when the item has no device, and when the handler was disabled before the device came.
    Task<Device*> InitializeSkillDevice(int32_t itemId);
    Task<> HandleSkillAdding(int32_t itemId);
    void HandleSkillRemoving(int32_t itemId);
    void ReleaseSkillDevice(int32_t itemId);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void Construct(FactoriesManager& factories);
    Task<> AddSkills(std::vector<int32_t> itemIds, CancelToken untilDisabled);

    Ref<SceneObject> _skillsContainer;
    DevicesFactory* _devicesFactory = nullptr;
    Map<int32_t, Ref<Device>> _activeSkillDevices;  // by item
};

}  // namespace game
