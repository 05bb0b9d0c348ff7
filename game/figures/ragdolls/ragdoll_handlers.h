#pragma once
// These handlers throw a unit's ragdoll away from its last attacker, or backward when no attacker is known.
#include "game/figures/death_handler.h"

namespace game {

class AttackData;
class DismembermentController;
class RagdollController;

// The unit falls from every attack that hurts it while it lives.
class RagdollHitHandler : public AttributeHandler {
    REFLECTED(RagdollHitHandler, AttributeHandler)
    static void Describe(Fields<RagdollHitHandler>& fields);

protected:
    void OnEnable() override;

private:
    void HandleAttack(const AttackData* attack);

    Ref<Transform> _transform;  // where the push is applied
    Ref<RagdollController> _ragdollController;
    float _knockbackForce = 0;  // newton seconds
};

class RagdollDeathHandler : public DeathHandler {
    REFLECTED(RagdollDeathHandler, DeathHandler)
    static void Describe(Fields<RagdollDeathHandler>& fields);

public:
    void Kill() override;

private:
    Ref<Transform> _transform;  // where the push is applied
    Ref<RagdollController> _ragdollController;
    Ref<DismembermentController> _dismembermentController;  // or none
    float _knockbackForce = 0;                              // newton seconds
};

}  // namespace game
