#pragma once
#include "engine/scene/component.h"
#include "game/duel/fighters/hit_collider.h"

namespace game::Legacy {

// Takes all damage, and lets nobody fall.
class TestReceiver : public Component, public IBodyHitReceiver {
    REFLECTED(TestReceiver, Component, IBodyHitReceiver)
public:
    void OnBodyHit(HitCollider& col, const RayHit& hit, float impactForce,
                   const std::shared_ptr<AttackData>& attackData, bool knockOut) override;
};

}  // namespace game::Legacy
