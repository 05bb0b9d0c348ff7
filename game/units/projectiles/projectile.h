#pragma once
// What a weapon fires. Others fly it and let it hit, by the attributes that the ProjectilesFactory gives it.
#include "engine/tasks/task.h"
#include "game/services/assets/contract_attributes.h"

namespace game {

class Projectile : public AttributableSceneObjectInstance {
    REFLECTED(Projectile, AttributableSceneObjectInstance)
    static void Describe(Fields<Projectile>& fields);

protected:
    void OnEnable() override;
    void OnDisable() override { Release(); }

private:
    Task<> ReleaseDelayed();

    bool _autoRelease = false;
    float _releaseTime = 0;  // seconds
};

// The projectile that a device fires. It stands in StaticsTag of the device's item.
class ProjectileContractAttribute : public InstantiateContractAttribute<ProjectileContractAttribute, Projectile> {
    REFLECTED(ProjectileContractAttribute, Attribute)
};

}  // namespace game
