#pragma once
// Makes instances of what content describes, and keeps those that are handed back for the next user:
//
//     _assets->EnqueueContract(_rowContract);                          // they go with the next change of scenes
//     Row* row = co_await _assets->GetAsset(_rowContract, &rows);      // active, with its services injected
//     ...
//     row->Release();                                                  // any IAssetInstance
#include <deque>
#include <memory>
#include <unordered_set>

#include "engine/tasks/task.h"
#include "game/core/scene_object_instance.h"
#include "game/services/assets/asset_contract.h"

namespace game {

class AssetsManager : public Object {
    REFLECTED(AssetsManager, Object)
public:
    // Reads the asset first when that hasn't been done yet, which may take some frames. One that can't be read is an
    // exception; none when it has no T. Ends as cancelled when the container is destroyed meanwhile.
    template <class T>
    Task<T*> GetAsset(AddressableInstantiateContract<T> contract, SceneObject* container = nullptr);
    // Reads it, so that the first instance needs no wait.
    template <class T>
    Task<> PreloadAsset(AddressableInstantiateContract<T> contract) {
        return Content::Prepare(contract.GetAssetReference().GetName());
    }

    // Frees what waits for its next user, and later what is handed back.
    template <class T>
    void RevokeAsset(const AddressableInstantiateContract<T>& contract) {
        Revoke(contract.GetAssetReference().GetName());
    }
    // To be revoked with the next change of scenes.
    template <class T>
    void EnqueueContract(const AddressableInstantiateContract<T>& contract) {
        _toRevoke.insert(contract.GetAssetReference().GetName());
    }
    void RevokeQueuedContracts();

private:
    // The instances of one asset that wait for their next user, the one that has waited longest first.
    struct Pool {
        struct Waiting {
            Ref<SceneObject> object;
            IAssetInstance* instance;  // its component
        };
        std::deque<Waiting> waiting;
        bool isRevoked = false;
    };

    Pool& GetPool(const std::string& asset);
    static SceneObject* Take(Pool& pool, SceneObject* parent);
    void Adopt(IAssetInstance& instance, const std::string& asset);
    static void HandBack(Pool& pool, IAssetInstance& instance);
    void Revoke(const std::string& asset);

    Map<std::string, std::shared_ptr<Pool>> _pools;
    std::unordered_set<std::string> _toRevoke;
};

template <class T>
Task<T*> AssetsManager::GetAsset(AddressableInstantiateContract<T> contract, SceneObject* container) {
    constexpr bool IsPoolable = std::derived_from<T, IAssetInstance>;
    if (!container) container = contract.GetAssetContainer();
    const std::string& asset = contract.GetAssetReference().GetName();
    if constexpr (IsPoolable)
        if (SceneObject* waiting = Take(GetPool(asset), container)) co_return waiting->GetComponent<T>();

    co_await Content::Prepare(asset);
    if (container && container->IsExpired()) throw Cancelled();
    SceneObject& object = SceneObject::InstantiateInactive(Content::Load<SceneObject>(asset), container);
    if constexpr (std::same_as<T, SceneObject>) {
        object.SetActive(true);
        co_return &object;
    } else {
        T* instance = object.GetComponent<T>();
        if constexpr (IsPoolable)
            if (instance) Adopt(*instance, asset);
        object.SetActive(true);
        co_return instance;
    }
}

}  // namespace game
