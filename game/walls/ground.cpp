/*
 * Answers a shot with an effect at the point of the hit, turned back towards where the shot came
 * from. Without a factory, Hit does nothing. It doesn't wait for the effect, which is turned once
 * it has been spawned.
 */
#include "game/walls/ground.h"

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/space/rotation.h"
#include "game/services/factories/factories_manager.h"

namespace game::Legacy {

REGISTER(Ground)
void Ground::Describe(Fields<Ground>& fields) { FIELDS(_bodyType, _vfxContract); }

void Ground::Construct(FactoriesManager* factoriesManager) {
    if (factoriesManager) _vfxFactory = &factoriesManager->GetFactory<VFXFactory>();
}

void Ground::Hit(const RayHit& hit, const vec3& direction, float /*radius*/, float /*impactForce*/) {
    if (_vfxFactory) ShowHit(hit.point, direction).Forget();
}

// The vectors are taken by value because the references given to Hit may be gone when the task
// resumes.
Task<> Ground::ShowHit(vec3 point, vec3 direction) {
    const VFXInstance* effect = co_await _vfxFactory->SpawnVFXContract(_vfxContract, point);
    if (effect) effect->GetTransform().SetLocalRotation(LookRotation(-Normalize(direction)));
}

}  // namespace game::Legacy
