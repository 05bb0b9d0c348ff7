/*
 * Finds effects by id and spawns them, from the pool where it can. SpawnVFX looks up the contract
 * and hands it to SpawnVFXContract, which asks the pool first and goes to SpawnNew, which waits
 * for the asset, only when the pool gives nothing. Both ways end in Place. SpawnVFXRotation builds
 * on SpawnVFX and then sets the pose from a transform.
 */
#include "game/presentation/effects/vfx_factory.h"

#include "engine/base/register.h"
#include "engine/content/entries.h"

namespace game {

namespace {

Task<VFXInstance*> AtOnce(VFXInstance* effect) { co_return effect; }

VFXInstance* Place(VFXInstance* effect, const glm::vec3& point, float scale) {
    if (!effect) return nullptr;
    effect->GetTransform().SetPosition(point);
    // The scale is local while the point is in world space: under a parent scaled by 2, a scale of
    // 3 is seen as 6.
    effect->GetTransform().SetLocalScale(glm::vec3(scale));
    return effect;
}

}  // namespace

REGISTER(VFXFactory)
void VFXFactory::Describe(Fields<VFXFactory>& fields) {
    fields("_vfxContracts", &VFXFactory::_vfxContracts, Use::Authored, &Gathered);
}

void VFXFactory::PreloadVfx(std::string_view id, SceneObject* /*parent*/) {
    const Contract* contract = _vfxContracts.Find(id);
    if (!contract) return;
    GetAssets().EnqueueContract(*contract);
    GetAssets().PreloadAsset(*contract).Forget();
}

Task<VFXInstance*> VFXFactory::SpawnVFX(std::string_view id, glm::vec3 spawnPoint, float scale, SceneObject* parent) {
    const Contract* contract = _vfxContracts.Find(id);
    return contract ? SpawnVFXContract(*contract, spawnPoint, scale, parent) : AtOnce(nullptr);
}

// The transform is a reference that is read after the wait, so it must live until then, and the
// effect gets the pose that it has at that time. The point given to SpawnVFX is only a
// placeholder.
Task<VFXInstance*> VFXFactory::SpawnVFXRotation(std::string id, Transform& spawnTransform, float scale,
                                                SceneObject* parent) {
    VFXInstance* effect = co_await SpawnVFX(id, {}, scale, parent);
    if (effect)
        effect->GetTransform().SetPositionAndRotation(spawnTransform.GetPosition(), spawnTransform.GetRotation());
    co_return effect;
}

// This is no coroutine, because one would have to copy the contract with its name.
Task<VFXInstance*> VFXFactory::SpawnVFXContract(const Contract& contract, glm::vec3 spawnPoint, float scale,
                                                SceneObject* parent) {
    GetAssets().EnqueueContract(contract);
    VFXInstance* pooled = GetAssets().TakeFromPool(contract, parent);
    return pooled ? AtOnce(Place(pooled, spawnPoint, scale)) : SpawnNew(contract, spawnPoint, scale, parent);
}

// The contract is taken by value, because the caller's one may be gone before the wait ends.
Task<VFXInstance*> VFXFactory::SpawnNew(Contract contract, glm::vec3 spawnPoint, float scale, SceneObject* parent) {
    // The first Ref to an object allocates, so it is taken now and not when the effect is used again.
    const Ref<VFXInstance> effect = co_await GetAssets().GetAsset(std::move(contract), parent);
    co_return Place(effect.Get(), spawnPoint, scale);
}

std::vector<std::string> VFXFactory::GetKeys() const {
    std::vector<std::string> keys;
    for (const auto& [key, contract] : _vfxContracts) keys.push_back(key);
    return keys;
}

}  // namespace game
