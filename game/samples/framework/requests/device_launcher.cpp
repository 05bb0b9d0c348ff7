/*
 * Gathers what a shot needs from the store of one device and hands it to the projectiles factory.
 * The device's owner leads to the target, the item id among its parameters leads through the items
 * manager to the projectile contract, and its spawn point gives the start. The static lookups need
 * only the device, while GetContract and Launch need a launcher built from both services, because
 * a default one holds null pointers.
 */
#include "game/samples/framework/requests/device_launcher.h"

#include "game/combat/attack.h"
#include "game/combat/combat_attributes.h"
#include "game/figures/devices/device.h"
#include "game/figures/effects.h"
#include "game/items/item_attributes.h"
#include "game/items/items_manager.h"
#include "game/services/factories/factories_manager.h"

namespace game {

DeviceLauncher::DeviceLauncher(const FactoriesManager& factories, const ItemsManager& items)
    : _projectilesFactory(&factories.GetFactory<ProjectilesFactory>()), _itemsManager(&items) {}

// A store that isn't a Device, such as a unit's, gives none, just like a device that nobody holds.
const IAttributable* DeviceLauncher::GetOwner(const IAttributable& device) {
    const auto* held = dynamic_cast<const Device*>(&device);
    return held ? held->Owner() : nullptr;
}

ICombatTarget* DeviceLauncher::GetOwnersTarget(const IAttributable& device) {
    const IAttributable* owner = GetOwner(device);
    if (!owner) throw std::runtime_error("the device has no owner");
    return owner->GetValue<VariablesTag, CombatTargetAttribute>().Get();
}

const Transform& DeviceLauncher::GetSpawnPoint(const IAttributable& device) {
    return *RequireAttribute<ParametersTag, SpawnPointAttribute>(device)->Value();
}

ProjectilesFactory::Contract DeviceLauncher::GetContract(const IAttributable& device) const {
    const int32_t itemId = RequireAttribute<ParametersTag, ItemAttribute>(device)->Value();
    const ItemData* item = _itemsManager->GetItemData(itemId);
    if (!item) throw std::runtime_error("there is no item " + std::to_string(itemId));
    return RequireAttribute<StaticsTag, ProjectileContractAttribute>(*item)->Value();
}

// This is a plain function and not a coroutine, so the spawn point is read before the call
// returns.
Task<Projectile*> DeviceLauncher::Launch(ProjectilesFactory::Contract contract, Ref<IAttributable> device,
                                         vec3 aimPoint) const {
    const Transform& start = GetSpawnPoint(*device);
    return _projectilesFactory->SpawnProjectile(std::move(contract), device, start.GetPosition(), aimPoint,
                                                start.GetRotation());
}

}  // namespace game
