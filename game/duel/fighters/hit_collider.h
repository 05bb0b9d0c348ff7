#pragma once
// The hit box of a body part. What strikes it tells it, and it passes the hit on to its fighter.
#include "engine/physics/physics_world.h"
#include "engine/scene/component.h"
#include "game/combat/attack.h"
#include "game/duel/collectable_type.h"

namespace engine {
class Rigidbody;
}

namespace game {
class DataManager;
class FactoriesManager;
class TokensManager;
class VFXFactory;
}  // namespace game

namespace game::Legacy {

class HitCollider;
class Unit;

// How a hit counts in the statistics of the duel.
enum class HitType : int32_t { HeadShot, BodyShot, LegShot, ArmShot, BlindShot };

// Takes the hits on all parts of one fighter. Of several on his object, the one that is enabled. It isn't told which
// cartridge it was: what depends on that belongs in HitCollider::Hitted.
class IBodyHitReceiver {
public:
    virtual ~IBodyHitReceiver() = default;
    virtual void OnBodyHit(HitCollider& col, const RayHit& hit, float impactForce,
                           const std::shared_ptr<AttackData>& attackData, bool knockOut) = 0;
};

class HitCollider : public Component {
    REFLECTED(HitCollider, Component)
    static void Describe(Fields<HitCollider>& fields);

public:
    BodyPart GetPart() const { return _part; }
    // Writes the damage of this hit into the attack. One that lacks the part is an error.
    void Hitted(const RayHit& hit, float impactForce, const std::shared_ptr<AttackData>& attackData, bool knockOut,
                CollectableType collectableType);
    // The push that lets the fighter fall: once he can.
    void ApplyForce(const RayHit& hit, float impactForce);

protected:
    void OnStart() override;

private:
    void Construct(Needs needs, FactoriesManager& factories);
    Task<> ShowImpact(vec3 point, vec3 normal);
    // What the player hears and feels when he has knocked the opponent out.
    void Cheer(const RayHit& hit, AmmoType ammo) const;
    void Twist(Rigidbody& body, const vec3& point, float impactForce) const;

    BodyPart _part = BodyPart::Chest;
    std::string _vfxDamageKey = "Hit Puff";
    Ref<Rigidbody> targetRigidbody;  // is pushed; if none is set, that of the part or the nearest one towards the hips
    Ref<Rigidbody> yawRigidbody;     // is turned; if none is set, the one that is pushed
    // How the fighter turns when he is struck beside the middle of his body.
    float yawTorqueMultiplier = 0.8f;
    float maxSideLever = 0.25f;     // metres from the middle where the turn is full
    float maxYawTorqueImpulse = 0;  // 0: any

    VFXFactory* _vfxFactory = nullptr;
    TokensManager* _tokensManager = nullptr;
    DataManager* _dataManager = nullptr;
    Ref<Unit> _fighter;
    HitParameters _hitParameters;  // of the last hit
};

}  // namespace game::Legacy
