#pragma once
// Makes what units hold from items.
#include "game/core/ids/uid.h"
#include "game/figures/devices/device.h"
#include "game/services/factories/abstract_factory_config.h"

namespace game {

class ItemData;
class ItemsConfig;
class ItemsManager;

class DevicesFactory : public AbstractFactoryConfig {
    REFLECTED(DevicesFactory, AbstractFactoryConfig)
    static void Describe(Fields<DevicesFactory>& fields);

public:
    using Contract = AddressableInstantiateContract<Device>;

    // The device stands in the parent's place and has the item's values and id. Returns none for an item that is no
    // device, and throws for an unknown one.
    Task<Device*> SpawnDevice(int32_t itemId, SceneObject* parent = nullptr);
    Task<Device*> SpawnDevice(const ItemData& itemData, SceneObject* parent = nullptr);
    Task<Device*> SpawnDevice(Contract contract, const ItemData& itemData, SceneObject* parent = nullptr);
    void ReleaseDevice(Device* device) {
        if (device) device->Release();
    }

private:
    void Construct(Needs needs) { needs(_itemsManager); }

    Map<UIDRef<ItemsConfig>, Contract> _deviceContracts;
    ItemsManager* _itemsManager = nullptr;
};

}  // namespace game
