#pragma once
// The factory spawns what weapons fire, and what a projectile bursts into.
#include "engine/space/rotation.h"
#include "game/figures/projectiles/projectile.h"
#include "game/services/factories/abstract_factory_config.h"

namespace game {

// The builder gives a projectile the attributes that it needs to fly and to hit. Each operation returns the projectile.
struct ProjectilesBuilder {
    // Sets the target of the device's owner, and the owner as the attacker. Does nothing when nobody holds the device.
    static Projectile& SetupCombatValues(Projectile& projectile, const IAttributable& device);
    static Projectile& SetupCharacteristicsValues(Projectile& projectile, const IAttributable& device);
    // Copies all that the parent has, except its requests for effects.
    static Projectile& SetupCharacteristics(Projectile& projectile, const Projectile& parent);
    // Sets the way from where the projectile is to the target. When the target is behind the muzzle, the direction is that
    // from the attacker's centre, or else the projectile would fly backwards.
    static Projectile& SetupMovementValues(Projectile& projectile, const IAttributable& device, const vec3& target);
    static Projectile& SetupMovementValues(Projectile& projectile, const vec3& target);
};

class ProjectilesFactory : public AbstractFactoryConfig {
    REFLECTED(ProjectilesFactory, AbstractFactoryConfig)
    static void Describe(Fields<ProjectilesFactory>& fields);

public:
    using Contract = AddressableInstantiateContract<Projectile>;

    // Spawns the projectile of a device that shoots. Returns none when there is no projectile of that name.
    Task<Projectile*> SpawnProjectile(std::string id, Ref<IAttributable> device, vec3 start, vec3 target,
                                      quat rotation);
    Task<Projectile*> SpawnProjectile(Contract contract, Ref<IAttributable> device, vec3 start, vec3 target,
                                      quat rotation);
    // Spawns what another projectile bursts into.
    Task<Projectile*> SpawnChildProjectile(std::string id, Projectile& parent, vec3 start, vec3 target, quat rotation);
    Task<Projectile*> SpawnChildProjectile(Contract contract, Projectile& parent, vec3 start, vec3 target,
                                           quat rotation);
    void ReleaseProjectile(Projectile* projectile) {
        if (projectile) projectile->Release();
    }

    const Map<std::string, Contract>& ProjectileContracts() const { return _projectileContracts; }

private:
    template <class SetUp>
    Task<Projectile*> Launch(Contract contract, vec3 start, quat rotation, SetUp setUp);

    Map<std::string, Contract> _projectileContracts;
};

}  // namespace game
