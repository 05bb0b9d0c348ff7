#pragma once
// The launcher is what the handlers of guns, melee weapons and thrown skills have in common: it fires the projectile
// that a device's item names from the device's spawn point.

#include "engine/tasks/task.h"
#include "game/figures/projectiles/projectiles_factory.h"

namespace game {

class FactoriesManager;
class ICombatTarget;
class ItemsManager;

class DeviceLauncher {
public:
    DeviceLauncher() = default;
    DeviceLauncher(const FactoriesManager& factories, const ItemsManager& items);

    static const IAttributable* GetOwner(const IAttributable& device);  // or none
    // Returns the target of the device's owner. Throws while nobody holds the device.
    static ICombatTarget* GetOwnersTarget(const IAttributable& device);
    static const Transform& GetSpawnPoint(const IAttributable& device);

    // Throws when the device's item is unknown or names no projectile.
    ProjectilesFactory::Contract GetContract(const IAttributable& device) const;
    Task<Projectile*> Launch(ProjectilesFactory::Contract contract, Ref<IAttributable> device, vec3 aimPoint) const;

private:
    ProjectilesFactory* _projectilesFactory = nullptr;
    const ItemsManager* _itemsManager = nullptr;
};

}  // namespace game
