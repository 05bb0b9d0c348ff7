#pragma once
// These handlers stand on a projectile and react to the marks in its EffectsTag.
#include "game/figures/death_handler.h"
#include "game/figures/projectiles/projectile.h"

namespace game {

class FactoriesManager;
class ProjectilesFactory;

// The handler hands the projectile back one frame after its death. It is alive again for its next flight.
class ProjectileDeathHandler : public DeathHandler {
    REFLECTED(ProjectileDeathHandler, DeathHandler)
public:
    void Kill() override { StartSequence(ReleaseProjectile()); }

protected:
    void OnDisable() override { Revive(); }

private:
    Task<> ReleaseProjectile();
};

// The handler spawns a second projectile, the explosion, where this one dies. The explosion inherits its values.
class ProjectileExplousionSpawnHandler : public DeathHandler {
    REFLECTED(ProjectileExplousionSpawnHandler, DeathHandler)
    static void Describe(Fields<ProjectileExplousionSpawnHandler>& fields);

public:
    void Kill() override;

private:
    void Construct(FactoriesManager& factories);

    Ref<Transform> _projectileContainer;  // where the explosion appears
    AddressableInstantiateContract<Projectile> _projectileContract;
    ProjectilesFactory* _projectilesFactory = nullptr;
};

// The handler hides the trail when the projectile gets a ShotDoHitAttribute, and removes that request.
class MissileTrailHandler : public AttributeHandler {
    REFLECTED(MissileTrailHandler, AttributeHandler)
    static void Describe(Fields<MissileTrailHandler>& fields);

protected:
    void OnEnable() override;
    void HandleAttributeAdding(const Type& tag, Attribute& attribute) override;

private:
    Ref<SceneObject> _missileTrailTemplate;
};

}  // namespace game
