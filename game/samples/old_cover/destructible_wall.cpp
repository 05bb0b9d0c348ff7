/*
 * Turns a shot at a face of the wall into a hole and a burst of debris. The hole is left to the
 * WallDamageAllocator found among the parents, which Hit needs, while the burst plays on its own
 * as a forgotten task.
 */
#include "game/samples/old_cover/destructible_wall.h"

#include "engine/base/register.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "engine/space/rotation.h"
#include "game/presentation/effects/stone_set_material_handler.h"
#include "game/presentation/effects/vfx_factory.h"
#include "game/samples/old_cover/wall_damage_allocator.h"
#include "game/services/factories/factories_manager.h"

namespace game::Legacy {

REGISTER(DestructibleWall)
void DestructibleWall::Describe(Fields<DestructibleWall>& fields) { FIELDS(_bodyType); }

void DestructibleWall::Construct(FactoriesManager* factoriesManager) {
    // Without a factory the hits still cut, but show no burst.
    if (factoriesManager) _vfxFactory = &factoriesManager->GetFactory<VFXFactory>();
}

void DestructibleWall::OnCreate() { _wall = GetObject().GetComponentInParents<WallDamageAllocator>(); }

void DestructibleWall::Hit(const RayHit& hit, const vec3& direction, float radius, float /*impactForce*/) {
    _wall->Hit(hit.point, radius);
    // The burst starts one unit nearer to -z than the point that was hit.
    if (_bodyType == HitBodyType::Wall && _vfxFactory) ShowHit(hit.point - WorldForward, direction).Forget();
}

Task<> DestructibleWall::ShowHit(vec3 point, vec3 direction) {
    VFXInstance* effect = co_await _vfxFactory->SpawnVFX(BulletHitParticleKey, point);
    if (!effect) co_return;
    // A shot along +z makes the effect look straight down.
    effect->GetTransform().SetLocalRotation(LookRotation(-glm::cross(direction, WorldRight)));
    if (auto* debris = effect->GetComponent<StoneSetMaterialHandler>())
        debris->SetMaterial(GetComponent<MeshRenderer>()->GetMaterial());
}

}  // namespace game::Legacy
