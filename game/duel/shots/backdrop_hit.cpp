/*
 * Compares the bullet's position with that of the last fixed step and spawns an effect where the
 * way between them crosses a plane of constant z.
 */
#include "game/duel/shots/backdrop_hit.h"

#include "engine/base/register.h"
#include "engine/scene/transform.h"
#include "game/presentation/effects/vfx_factory.h"
#include "game/services/factories/factories_manager.h"

namespace game::Legacy {

REGISTER(BackdropHit)
void BackdropHit::Describe(Fields<BackdropHit>& fields) { FIELDS(_vfxKey, _depth, _horizon); }

void BackdropHit::Construct(FactoriesManager& factoriesManager) {
    _vfxFactory = &factoriesManager.GetFactory<VFXFactory>();
}

// Starts afresh, so that the first step isn't measured from an older position.
void BackdropHit::OnEnable() { _lastPosition = GetTransform().GetPosition(); }

void BackdropHit::OnFixedUpdate() {
    const vec3 from = std::exchange(_lastPosition, GetTransform().GetPosition());
    // Only a step that reaches the plane from smaller z goes on, so the divisor below is above 0.
    if (from.z >= _depth || _lastPosition.z < _depth) return;
    // From z 90 to 110 with the plane at 100, the fraction is 0.5.
    const vec3 point = Lerp(from, _lastPosition, (_depth - from.z) / (_lastPosition.z - from.z));
    if (0 < point.y && point.y < _horizon) _vfxFactory->SpawnVFX(_vfxKey, point).Forget();
}

}  // namespace game::Legacy
