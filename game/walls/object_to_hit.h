#pragma once
// Cover that shots cross. Whoever resolves a shot follows its ray: a collider whose object has an IObjectToHit is noted and
// switched off, so that the next ray passes it. Then, in the order in which they were met:
//
//     object->ActivateCollider(true);
//     object->Hit(hit, direction, impactRadius, impactForce);
#include "engine/physics/physics_world.h"
#include "game/names.h"

namespace game {

// What was hit, for sounds and effects.
enum class HitBodyType : int32_t { Wall, Flesh, Metal, Wood, Ground };

class IObjectToHit {
public:
    virtual ~IObjectToHit() = default;
    // `hit.collider` may be gone by now. The radius is that of the weapon's impact, in metres.
    virtual void Hit(const RayHit& hit, const vec3& direction, float radius, float impactForce) = 0;
    virtual void ActivateCollider(bool activate) = 0;
    virtual HitBodyType BodyType() const = 0;
};

// What is heard of such a hit; the ground is silent.
void PlayHitSound(HitBodyType bodyType);

// Cover that takes something from the damage of a shot behind it.
class IWallDamageReducer {
public:
    virtual ~IWallDamageReducer() = default;
    virtual float DamageReduction() const = 0;  // 0 to 1
    virtual int32_t WallLevel() const = 0;
};

}  // namespace game
