/*
 * Makes a device from an item in steps that call each other: the id leads to the item's data, the
 * data's id leads to an authored contract, and the contract is spawned under the parent. An
 * unknown id throws, while an item without a contract gives none.
 */
#include "game/figures/devices/devices_factory.h"

#include <stdexcept>

#include "engine/base/register.h"
#include "engine/content/entries.h"
#include "engine/space/rotation.h"
#include "game/core/attributes/tags.h"
#include "game/items/item_attributes.h"
#include "game/items/items_manager.h"

namespace game {

REGISTER(DevicesFactory)
void DevicesFactory::Describe(Fields<DevicesFactory>& fields) {
    fields("_deviceContracts", &DevicesFactory::_deviceContracts, Use::Authored, &Gathered);
}

Task<Device*> DevicesFactory::SpawnDevice(int32_t itemId, SceneObject* parent) {
    const ItemData* data = _itemsManager->GetItemData(itemId);
    if (!data) throw std::invalid_argument("there is no item " + std::to_string(itemId));
    co_return co_await SpawnDevice(*data, parent);
}

Task<Device*> DevicesFactory::SpawnDevice(const ItemData& itemData, SceneObject* parent) {
    const Contract* contract = _deviceContracts.Find(itemData.Id());
    co_return contract ? co_await SpawnDevice(*contract, itemData, parent) : nullptr;
}

Task<Device*> DevicesFactory::SpawnDevice(Contract contract, const ItemData& itemData, SceneObject* parent) {
    // The callback holds the item's data by reference, so the data must outlive the spawn.
    return Spawn(std::move(contract), parent, [&itemData](Device& device) {
        device.GetTransform().SetLocalPosition(vec3(0));
        device.GetTransform().SetLocalRotation(NoRotation);
        device.ApplyDataAttributes(itemData);
        // The id is written after the item's values, and only if the device has an ItemAttribute
        // by then.
        if (auto* item = device.GetAttribute<ParametersTag, ItemAttribute>()) item->SetValue(itemData.Id());
    });
}

}  // namespace game
