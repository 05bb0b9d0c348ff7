/*
 * Passes a shot on to the wall as a round hole, then shows debris and plays a sound. Hit doesn't
 * wait for the debris: ShowHit runs on as a task of its own while the effect spawns, and then
 * gives it the wall's material. The factory comes through Construct, and without one the debris is
 * left out.
 */
#include "game/walls/procedural_wall_hit_receiver.h"

#include "engine/base/register.h"
#include "engine/physics/collider.h"
#include "engine/render/renderer.h"
#include "engine/space/rotation.h"
#include "game/presentation/effects/stone_set_material_handler.h"
#include "game/presentation/effects/vfx_factory.h"
#include "game/services/factories/factories_manager.h"
#include "game/walls/procedural_cutout_wall.h"

namespace game::Legacy {

REGISTER(ProceduralWallHitReceiver)
void ProceduralWallHitReceiver::Describe(Fields<ProceduralWallHitReceiver>& fields) {
    FIELDS(_bodyType, _wall, cutoutRadiusMultiplier, cutOnHit, bulletHitParticleKey);
}

void ProceduralWallHitReceiver::Construct(FactoriesManager* factoriesManager) {
    if (factoriesManager) _vfxFactory = &factoriesManager->GetFactory<VFXFactory>();
}

void ProceduralWallHitReceiver::ActivateCollider(bool activate) {
    if (auto* collider = GetComponent<Collider>()) collider->SetEnabled(activate);
}

void ProceduralWallHitReceiver::OnCreate() {
    // A wall that is already set comes before the one on the same object.
    if (!_wall) _wall = GetComponent<ProceduralCutoutWall>();
}

void ProceduralWallHitReceiver::Hit(const RayHit& hit, const vec3& direction, float radius, float /*impactForce*/) {
    if (cutOnHit && _wall && radius > 0) _wall->AddCutout(hit.point, radius * cutoutRadiusMultiplier);
    if (_bodyType != HitBodyType::Wall) return;
    ShowHit(hit.point, direction).Forget();
    PlayHitSound(HitBodyType::Wall);
}

// The debris appears on the side from which the player looks, whoever shot.
Task<> ProceduralWallHitReceiver::ShowHit(vec3 point, vec3 direction) {
    constexpr vec3 ToPlayer{0, 0, -1};
    if (!_vfxFactory) co_return;
    // The task can pause here beyond the end of Hit, which is why point and direction come by
    // value.
    VFXInstance* effect = co_await _vfxFactory->SpawnVFX(bulletHitParticleKey, point + ToPlayer);
    if (!effect) co_return;
    const vec3 across = glm::cross(direction, WorldRight);
    // For a shot along x the cross product is almost zero and gives no direction, so the effect
    // keeps its rotation.
    if (glm::dot(across, across) > 1e-6f) effect->GetTransform().SetLocalRotation(LookRotation(-across));
    const auto* renderer = GetComponent<MeshRenderer>();
    auto* debris = effect->GetComponent<StoneSetMaterialHandler>();
    if (debris && renderer) debris->SetMaterial(renderer->GetSharedMaterial());
}

}  // namespace game::Legacy
