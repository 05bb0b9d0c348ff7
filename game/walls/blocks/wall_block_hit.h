#pragma once
// The collider of one block, through which shots hit the wall and learn how much of their damage it takes.
#include "engine/scene/component.h"
#include "game/walls/object_to_hit.h"

namespace game {

class BlockWall;

class WallBlockHit : public Component, public IObjectToHit, public IWallDamageReducer {
    REFLECTED(WallBlockHit, Component, IObjectToHit, IWallDamageReducer)
public:
    void Setup(BlockWall& wall, int32_t index, Collider& collider);
    void SetBroken();  // Rays pass from now on.

    BlockWall* Wall() const { return _wall.Get(); }
    int32_t Index() const { return _index; }

    void Hit(const RayHit& hit, const vec3& direction, float radius, float impactForce) override;
    HitBodyType BodyType() const override;
    // It is 0 for a broken block, and for a shot of the wall's own side.
    float DamageReduction() const override;
    int32_t WallLevel() const override;

private:
    Ref<BlockWall> _wall;
    int32_t _index = 0;
    Ref<Collider> _collider;
};

}  // namespace game
