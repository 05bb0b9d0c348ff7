#pragma once
// A projectile is what a weapon fires. The ProjectilesFactory gives it attributes, and the components beside it fly it and
// let it hit by them. In a duel Bullets does both instead.
#include <optional>
#include <vector>

#include "engine/tasks/task.h"
#include "game/services/assets/contract_attributes.h"

namespace game {

class Projectile : public AttributableSceneObjectInstance {
    REFLECTED(Projectile, AttributableSceneObjectInstance)
    static void Describe(Fields<Projectile>& fields);

public:
    // Takes off what the last weapon has given to a projectile from the pool. The factory calls this before each flight.
    void ForgetLastFlight();

protected:
    void OnEnable() override;
    void OnDisable() override { Release(); }

private:
    Task<> ReleaseDelayed();

    bool _autoRelease = false;  // It hands itself back after the release time.
    float _releaseTime = 0;     // seconds

    // What it has of itself, and the values that this had before the first flight.
    struct OwnAttribute {
        const Type* tag;
        std::shared_ptr<Attribute> attribute, original;
    };
    std::optional<std::vector<OwnAttribute>> _ownAttributes;
};

// The attribute names the projectile that a device fires. It stands in the StaticsTag of the device's item.
class ProjectileContractAttribute : public InstantiateContractAttribute<ProjectileContractAttribute, Projectile> {
    REFLECTED(ProjectileContractAttribute, Attribute)
};

}  // namespace game
