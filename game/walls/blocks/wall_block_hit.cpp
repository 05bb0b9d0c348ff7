/*
 * Passes what a ray finds on one block's collider on to the wall, which keeps the block's state.
 * Setup must come first: until then hits are dropped, and the queries answer with defaults.
 */
#include "game/walls/blocks/wall_block_hit.h"

#include "engine/base/register.h"
#include "engine/physics/collider.h"
#include "game/walls/blocks/block_wall.h"
#include "game/walls/wall_shot.h"

namespace game {

REGISTER(WallBlockHit)

void WallBlockHit::Setup(BlockWall& wall, int32_t index, Collider& collider) {
    _wall = &wall;
    _index = index;
    _collider = &collider;
}

void WallBlockHit::SetBroken() {
    if (_collider) _collider->SetEnabled(false);
}

void WallBlockHit::Hit(const RayHit& hit, const vec3& direction, float /*radius*/, float /*impactForce*/) {
    if (!_wall || _wall->IsBroken(_index)) return;
    // A shot that met a surface counts as striking it head-on.
    const bool hasSurface = glm::dot(hit.normal, hit.normal) > 0.5f;
    // When the ray met another collider, its point needn't lie on this block, so the block's
    // centre stands in.
    const vec3 point = _collider == hit.collider ? hit.point : _wall->BlockWorldCenter(_index);
    _wall->OnHit(_index, point, hasSurface ? -hit.normal : direction);
}

HitBodyType WallBlockHit::BodyType() const {
    const WallMaterial material = _wall ? _wall->MaterialOf(_index) : WallMaterial::Brick;
    if (material == WallMaterial::Wood) return HitBodyType::Wood;
    return material == WallMaterial::Metal ? HitBodyType::Metal : HitBodyType::Wall;
}

float WallBlockHit::DamageReduction() const {
    // Equal flags mean that shooter and wall are on the same side, whether both are the player's
    // or neither is.
    if (!_wall || _wall->IsBroken(_index) || _wall->IsPlayerWall() == WallHitContext::ShooterIsPlayer()) return 0;
    return _wall->ReductionOf(_index);
}

int32_t WallBlockHit::WallLevel() const { return _wall ? _wall->LevelOf(_index) : 0; }

}  // namespace game
