/*
 * Turns effect ids into spawned effects through a table of contracts. SpawnVFXRotation goes
 * through SpawnVFX, which looks the id up and leaves the work to SpawnVFXContract. An unknown id
 * or a failed load ends in a null result, which callers must check.
 */
#include "game/presentation/vfx_factory.h"

#include "engine/base/register.h"
#include "engine/content/entries.h"

namespace game {

REGISTER(VFXFactory)
void VFXFactory::Describe(Fields<VFXFactory>& fields) {
    fields("_vfxContracts", &VFXFactory::_vfxContracts, Use::Authored, &Gathered);
}

void VFXFactory::PreloadVfx(std::string_view id, SceneObject* /*parent*/) {
    const Contract* contract = _vfxContracts.Find(id);
    if (!contract) return;
    GetAssets().EnqueueContract(*contract);
    // Nobody waits for this load, and the caller gets no word of its outcome.
    GetAssets().PreloadAsset(*contract).Forget();
}

// The id is taken by value because the coroutine may outlive the caller's string.
Task<VFXInstance*> VFXFactory::SpawnVFX(std::string id, glm::vec3 spawnPoint, float scale, SceneObject* parent) {
    const Contract* contract = _vfxContracts.Find(id);
    co_return contract ? co_await SpawnVFXContract(*contract, spawnPoint, scale, parent) : nullptr;
}

Task<VFXInstance*> VFXFactory::SpawnVFXRotation(std::string id, Transform& spawnTransform, float scale,
                                                SceneObject* parent) {
    VFXInstance* effect = co_await SpawnVFX(std::move(id), {}, scale, parent);
    // The transform is read only after the wait, so the effect takes the pose of that moment, and
    // spawnTransform must live until then.
    if (effect)
        effect->GetTransform().SetPositionAndRotation(spawnTransform.GetPosition(), spawnTransform.GetRotation());
    co_return effect;
}

Task<VFXInstance*> VFXFactory::SpawnVFXContract(Contract contract, glm::vec3 spawnPoint, float scale,
                                                SceneObject* parent) {
    GetAssets().EnqueueContract(contract);
    VFXInstance* effect = co_await GetAssets().GetAsset(contract, parent);
    if (!effect) co_return nullptr;
    effect->GetTransform().SetPosition(spawnPoint);
    // The scale is local and equal on all axes.
    effect->GetTransform().SetLocalScale(glm::vec3(scale));
    co_return effect;
}

std::vector<std::string> VFXFactory::GetKeys() const {
    std::vector<std::string> keys;
    for (const auto& [key, contract] : _vfxContracts) keys.push_back(key);
    return keys;
}

}  // namespace game
