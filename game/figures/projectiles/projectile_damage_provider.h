#pragma once

#include <vector>

#include "game/combat/damage.h"

namespace game {

class CharacteristicsManager;
class ProjectileCollisionDetector;
struct ColliderHit;

// The provider deals a projectile's damage to whatever its detector hits, and to each receiver once in a flight. The
// receiver is on the object of the hit collider or above it. The shooter and the dead take no damage.
class ProjectileDamageProvider : public AutoDamageProvider {
    REFLECTED(ProjectileDamageProvider, AutoDamageProvider)
    static void Describe(Fields<ProjectileDamageProvider>& fields);

protected:
    void OnEnable() override;

private:
    void Construct(Needs needs) { needs(_characteristicsManager); }
    void HandleCollision(const ColliderHit& hit);

    Ref<ProjectileCollisionDetector> _collisionDetector;
    bool _diesOnHit = true;  // The first hit, also on something that takes no damage, is the end of the projectile.
    const CharacteristicsManager* _characteristicsManager = nullptr;
    std::vector<Ref<IDamageReceiver>> _hitReceivers;  // in this flight
};

}  // namespace game
