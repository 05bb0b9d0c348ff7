#pragma once
// Makes what weapons fire, and what a projectile breaks into.
#include "engine/space/rotation.h"
#include "game/services/factories/abstract_factory_config.h"
#include "game/units/projectiles/projectile.h"

namespace game {

// Gives a projectile what it needs to fly and to hit. Each operation answers the projectile.
struct ProjectilesBuilder {
    // Whom the device's owner aims at, and the owner. Nothing when nobody holds the device.
    static Projectile& SetupCombatValues(Projectile& projectile, const IAttributable& device);
    static Projectile& SetupCharacteristicsValues(Projectile& projectile, const IAttributable& device);
    // All that the parent has but its requests for effects.
    static Projectile& SetupCharacteristics(Projectile& projectile, const Projectile& parent);
    // From where it is to the target. One behind the muzzle is aimed at from the attacker's centre, or else the
    // projectile would fly backwards.
    static Projectile& SetupMovementValues(Projectile& projectile, const IAttributable& device, const vec3& target);
    static Projectile& SetupMovementValues(Projectile& projectile, const vec3& target);
};

class ProjectilesFactory : public AbstractFactoryConfig {
    REFLECTED(ProjectilesFactory, AbstractFactoryConfig)
    static void Describe(Fields<ProjectilesFactory>& fields);

public:
    using Contract = AddressableInstantiateContract<Projectile>;

    // Of a device that shoots. By name: none when there is no such projectile.
    Task<Projectile*> SpawnProjectile(std::string id, Ref<IAttributable> device, vec3 start, vec3 target,
                                      quat rotation);
    Task<Projectile*> SpawnProjectile(Contract contract, Ref<IAttributable> device, vec3 start, vec3 target,
                                      quat rotation);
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
