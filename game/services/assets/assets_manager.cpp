/*
 * Moves instances between their users and one pool per key. Adopt ties a new instance to its pool
 * through a subscription; when the instance is released, HandBack deactivates it and queues it,
 * and Take later gives it out under a new parent. Revoking cuts the pool off from the map and
 * marks it, so that instances still in use are destroyed on their release.
 */
#include "game/services/assets/assets_manager.h"

#include "engine/base/log.h"
#include "engine/base/register.h"

namespace game {

REGISTER(AssetsManager)

const SceneObject& AssetsManager::LoadAsset(const std::string& asset) {
    try {
        // A remembered failure is rethrown inside the try, so each further request logs it again
        // but reads nothing.
        if (const std::exception_ptr* failure = _failures.Find(asset)) std::rethrow_exception(*failure);
        return Content::Borrow<SceneObject>(asset);
    } catch (const std::exception&) {
        _failures[asset] = std::current_exception();
        Log::Error("Failed to load addressable asset: " + asset);
        throw;
    }
}

AssetsManager::Pool& AssetsManager::GetPool(const std::string& asset) {
    std::shared_ptr<Pool>& pool = _pools[asset];
    if (!pool) pool = std::make_shared<Pool>();
    return *pool;
}

SceneObject* AssetsManager::Take(Pool& pool, SceneObject* parent) {
    while (!pool.waiting.empty()) {
        const auto [object, instance] = std::move(pool.waiting.front());
        pool.waiting.pop_front();
        // The check comes before any use of the instance, which is a plain pointer and dangles
        // once its object is gone.
        if (!object) continue;  // gone with its scene
        instance->isPooled = false;
        object->SetParent(parent, Keep::Local);
        object->SetActive(true);
        return object.Get();
    }
    return nullptr;
}

void AssetsManager::Adopt(IAssetInstance& instance, const std::string& asset) {
    GetPool(asset);
    instance.AssetGUID = asset;
    // The handler shares ownership of the pool, so a late release still finds it, and its revoked
    // mark, after the map has dropped it.
    instance.returnsToPool =
        instance.OnReleased.Subscribe([pool = _pools[asset]](IAssetInstance& released) { HandBack(*pool, released); });
}

void AssetsManager::HandBack(Pool& pool, IAssetInstance& instance) {
    // A second release changes nothing; otherwise the instance would be queued twice and given to
    // two users.
    if (instance.isPooled) return;
    SceneObject& object = instance.AssetObject();
    if (pool.isRevoked) return object.Destroy();
    instance.isPooled = true;
    object.SetActive(false);
    pool.waiting.push_back({&object, &instance});
}

void AssetsManager::RevokePool(const std::string& asset) {
    std::shared_ptr<Pool>* found = _pools.Find(asset);
    if (!found || !*found) return;
    // The entry becomes null, so the next GetPool starts a fresh pool that isn't revoked.
    const std::shared_ptr<Pool> pool = std::exchange(*found, nullptr);
    pool->isRevoked = true;
    for (const auto& [object, instance] : std::exchange(pool->waiting, {}))
        if (object) object->Destroy();
}

void AssetsManager::RevokeQueuedContracts() {
    for (const auto& [key, revoke] : std::exchange(_assetsToRevoke, {})) revoke();
}

}  // namespace game
