#pragma once
// The hit box of a body part. What strikes it tells it, and it passes the hit on to its fighter.
#include "engine/physics/physics_world.h"
#include "engine/scene/component.h"
#include "game/combat/attack.h"
#include "game/duel/collectable_type.h"

namespace game::Legacy {

class HitCollider;

// How a hit counts in the statistics of the duel.
enum class HitType : int32_t { HeadShot, BodyShot, LegShot, ArmShot, BlindShot };

// Takes the hits on all parts of one fighter.
class IBodyHitReceiver {
public:
    virtual ~IBodyHitReceiver() = default;
    virtual void OnBodyHit(HitCollider& col, const RayHit& hit, float impactForce,
                           const std::shared_ptr<AttackData>& attackData, bool knockOut) = 0;
};

class HitCollider : public Component {
    REFLECTED(HitCollider, Component)
public:
    void Hitted(const RayHit& /*hit*/, float /*impactForce*/, const std::shared_ptr<AttackData>& /*attackData*/,
                bool /*knockOut*/, CollectableType /*collectableType*/) {}
    // The push that lets the fighter fall.
    void ApplyForce(const RayHit& /*hit*/, float /*impactForce*/) {}
};

}  // namespace game::Legacy
