#pragma once
// Cover that shots cross. Whoever resolves a shot calls Hit on all cover that it meets, the nearest first. WallShot tells
// what the cover takes from the damage behind it.
#include "engine/physics/physics_world.h"
#include "game/names.h"

namespace game {

// What was hit, for sounds and effects.
enum class HitBodyType : int32_t { Wall, Flesh, Metal, Wood, Ground };

class IObjectToHit {
public:
    virtual ~IObjectToHit() = default;
    // The radius is that of the weapon's impact, in metres.
    virtual void Hit(const RayHit& hit, const vec3& direction, float radius, float impactForce) = 0;
    // Lets rays pass, or stops them again. Cover that rays leave by themselves does nothing.
    virtual void ActivateCollider(bool /*activate*/) {}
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
