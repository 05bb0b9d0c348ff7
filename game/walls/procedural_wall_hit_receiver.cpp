#include "game/walls/procedural_wall_hit_receiver.h"

#include "engine/base/register.h"
#include "engine/render/renderer.h"
#include "engine/space/rotation.h"
#include "game/presentation/stone_set_material_handler.h"
#include "game/services/factories/factories_manager.h"
#include "game/services/factories/vfx_factory.h"
#include "game/walls/procedural_cutout_wall.h"
#include "game/walls/wall_shot.h"

namespace game::Legacy {

REGISTER(ProceduralWallHitReceiver)
void ProceduralWallHitReceiver::Describe(Fields<ProceduralWallHitReceiver>& fields) {
    using Self = ProceduralWallHitReceiver;
    fields("_bodyType", &Self::_bodyType)("_wall", &Self::_wall);
    fields("cutoutRadiusMultiplier", &Self::cutoutRadiusMultiplier)("cutOnHit", &Self::cutOnHit);
    fields("bulletHitParticleKey", &Self::bulletHitParticleKey);
}

void ProceduralWallHitReceiver::Construct(FactoriesManager* factoriesManager) {
    if (factoriesManager) _vfxFactory = &factoriesManager->GetFactory<VFXFactory>();
}

void ProceduralWallHitReceiver::OnCreate() {
    if (!_wall) _wall = GetComponent<ProceduralCutoutWall>();
}

void ProceduralWallHitReceiver::Hit(const RayHit& hit, const vec3& /*direction*/, float radius, float /*impactForce*/) {
    if (cutOnHit && _wall && radius > 0) _wall->AddCutout(hit.point, radius * cutoutRadiusMultiplier);
    ShowHit(hit.point).Forget();
    PlayHitSound(_bodyType);
}

// What breaks out flies to the side from which the player looks, whoever shot.
Task<> ProceduralWallHitReceiver::ShowHit(vec3 point) {
    constexpr vec3 ToPlayer{0, 0, -1};
    constexpr float WithoutScope = 2;  // times the size: so he sees what the opponent hits
    if (!_vfxFactory) co_return;
    const float scale = WallHitContext::ShooterIsPlayer() ? 1 : WithoutScope;
    VFXInstance* effect = co_await _vfxFactory->SpawnVFX(bulletHitParticleKey, point + ToPlayer, scale);
    if (!effect) co_return;
    effect->GetTransform().SetLocalRotation(LookRotation(ToPlayer));
    const auto* renderer = GetComponent<MeshRenderer>();
    auto* debris = effect->GetComponent<StoneSetMaterialHandler>();
    if (debris && renderer) debris->SetMaterial(renderer->GetSharedMaterial());
}

}  // namespace game::Legacy
