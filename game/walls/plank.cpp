/*
 * Splinters a board on its first hit and releases the effect after the game's phase changes. Hit
 * starts Splinter as a detached task that waits for the effect, and ClearSplinters later finds
 * that effect through _vfxInstance.
 */
#include "game/walls/plank.h"

#include "engine/base/register.h"
#include "engine/physics/collider.h"
#include "engine/render/renderer.h"
#include "engine/space/rotation.h"
#include "engine/tasks/waits.h"
#include "game/duel/game_manager.h"
#include "game/presentation/effects/vfx_factory.h"
#include "game/services/factories/factories_manager.h"

namespace game::Legacy {

REGISTER(Plank)
void Plank::Describe(Fields<Plank>& fields) { FIELDS(_bodyType, _woodVFXKey); }

void Plank::Construct(Needs needs, FactoriesManager* factoriesManager) {
    needs.IfThere(_gameManager);
    if (factoriesManager) _vfxFactory = &factoriesManager->GetFactory<VFXFactory>();
}

void Plank::OnCreate() {
    _collider = GetComponent<Collider>();
    _meshRenderer = GetComponent<MeshRenderer>();
}

void Plank::ActivateCollider(bool activate) { _collider->SetEnabled(activate); }

void Plank::OnEnable() {
    if (_gameManager)
        WhileEnabled(_gameManager->OnPhaseChanged.Subscribe([this](GamePhase) { StartSequence(ClearSplinters()); }));
}

void Plank::Hit(const RayHit& hit, const vec3& direction, float /*radius*/, float /*impactForce*/) {
    // The flag is set before the effect is awaited, so a second shot during the wait starts
    // nothing.
    if (std::exchange(_fractured, true)) return;
    Splinter(hit.point, Normalize(direction)).Forget();
}

Task<> Plank::Splinter(vec3 point, vec3 direction) {
    VFXInstance* effect = _vfxFactory ? co_await _vfxFactory->SpawnVFX(_woodVFXKey, point) : nullptr;
    if (!effect) co_return;
    // The effect faces back against the shot.
    effect->GetTransform().SetLocalRotation(LookRotation(-direction));
    // It may end by itself, and then belongs to somebody else.
    _vfxInstance = effect;
    _onVFXReleased = effect->OnReleased.Subscribe([this](IAssetInstance&) { _vfxInstance = nullptr; });

    // Hidden only now, so the board stays visible until its splinters are there, or for good if no
    // effect came.
    _meshRenderer->SetEnabled(false);
}

Task<> Plank::ClearSplinters() {
    constexpr float Delay = 1.5f;
    co_await Seconds(Delay);
    // Checked after the delay, as the effect may have ended meanwhile.
    if (_vfxInstance) _vfxInstance->Release();
}

}  // namespace game::Legacy
