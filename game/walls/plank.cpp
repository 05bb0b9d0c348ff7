#include "game/walls/plank.h"

#include "engine/base/register.h"
#include "engine/physics/collider.h"
#include "engine/render/renderer.h"
#include "engine/space/rotation.h"
#include "engine/tasks/waits.h"
#include "game/duel/game_manager.h"
#include "game/services/factories/factories_manager.h"
#include "game/services/factories/vfx_factory.h"

namespace game::Legacy {

REGISTER(Plank)
void Plank::Describe(Fields<Plank>& fields) {
    fields("_bodyType", &Plank::_bodyType)("_woodVFXKey", &Plank::_woodVFXKey);
}

void Plank::Construct(FactoriesManager* factoriesManager, GameManager* gameManager) {
    if (factoriesManager) _vfxFactory = &factoriesManager->GetFactory<VFXFactory>();
    _gameManager = gameManager;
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
    if (std::exchange(_fractured, true)) return;
    Splinter(hit.point, Normalize(direction)).Forget();
}

Task<> Plank::Splinter(vec3 point, vec3 direction) {
    VFXInstance* effect = _vfxFactory ? co_await _vfxFactory->SpawnVFX(_woodVFXKey, point) : nullptr;
    if (!effect) co_return;
    effect->GetTransform().SetLocalRotation(LookRotation(-direction));
    // It may end by itself, and then belongs to somebody else.
    _vfxInstance = effect;
    _onVFXReleased = effect->OnReleased.Subscribe([this](IAssetInstance&) { _vfxInstance = nullptr; });

    _meshRenderer->SetEnabled(false);
}

Task<> Plank::ClearSplinters() {
    constexpr float Delay = 1.5f;
    co_await Seconds(Delay);
    if (_vfxInstance) _vfxInstance->Release();
}

}  // namespace game::Legacy
