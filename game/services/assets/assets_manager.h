#pragma once
// Makes instances of what content describes, and keeps those that are handed back for the next user:
//
//     _assets->EnqueueContract(_rowContract);                          // they go with the next change of scenes
//     Row* row = co_await _assets->GetAsset(_rowContract, &rows);      // active, with its services injected
//     ...
//     row->Release();                                                  // any IAssetInstance
#include <deque>
#include <exception>
#include <functional>
#include <memory>

#include "engine/tasks/task.h"
#include "game/core/scene_object_instance.h"
#include "game/services/assets/asset_contract.h"

namespace game {

class AssetsManager : public Object {
    REFLECTED(AssetsManager, Object)
public:
    // Reads the asset first when that hasn't been done yet, which may take some frames. An asset that can't be read is
    // logged and thrown, and not read again until it is revoked. Returns none when the asset has no T. Ends as
    // cancelled when the container is destroyed meanwhile.
    template <class T>
    Task<T*> GetAsset(AddressableInstantiateContract<T> contract, SceneObject* container = nullptr);
    // Returns an instance that waits in the pool, activated, or none. Unlike GetAsset, it doesn't copy the contract.
    template <class T>
    T* TakeFromPool(const AddressableInstantiateContract<T>& contract, SceneObject* container = nullptr);
    // Returns the shared asset, or none when it can't be read.
    template <class T>
    Task<T*> GetAsset(AddressableLoadContract<T> contract);
    // Completes at once.
    template <class T>
    Task<T*> GetAsset(ObjectInstantiateContract<T> contract, SceneObject* container = nullptr);

    // Reads the asset, so that its first instance needs no wait. Returns the asset itself, or none when it can't be read.
    template <class T>
    Task<T*> PreloadAsset(AddressableInstantiateContract<T> contract) {
        return GetAsset(AddressableLoadContract<T>(contract.GetAssetReference()));
    }
    template <class T>
    Task<T*> PreloadAsset(AddressableLoadContract<T> contract) {
        return GetAsset(std::move(contract));
    }
    // There is nothing to read for an object that is at hand.
    template <class T>
    Task<T*> PreloadAsset(ObjectInstantiateContract<T>) {
        co_return nullptr;
    }

    // Frees the asset and the instances in its pool. Instances in use are destroyed when they are handed back.
    template <class T>
    void RevokeAsset(const AddressableInstantiateContract<T>& contract) {
        RevokePool(GetKey(contract));
        _failures.Remove(GetKey(contract));
        Content::GiveBack(GetKey(contract));
    }
    // The asset is freed as soon as nobody holds it any more.
    template <class T>
    void RevokeAsset(const AddressableLoadContract<T>& contract) {
        *contract._assetObject = nullptr;
        Content::GiveBack(contract.GetAssetReference().GetName());
    }
    // Copies that can't be handed back are destroyed even when they are in use.
    template <class T>
    void RevokeAsset(const ObjectInstantiateContract<T>& contract);

    // Has the contract revoked at the next change of scenes.
    template <class Contract>
    void EnqueueContract(const Contract& contract) {
        const auto& key = GetKey(contract);
        if (!_assetsToRevoke.Contains(key)) _assetsToRevoke[key] = [this, contract] { RevokeAsset(contract); };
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
        Ref<const Object> source;  // of an object contract
    };

    template <class T>
    static constexpr bool IsPoolable = std::derived_from<T, IAssetInstance>;

    // What tells one contract from another: the name of its asset, or an address in digits. Both are keys of the same maps,
    // because no asset is named by a number alone.
    template <class T>
    static const std::string& GetKey(const AddressableInstantiateContract<T>& contract) {
        return contract.GetAssetReference().GetName();
    }
    template <class T>
    static std::string GetKey(const AddressableLoadContract<T>& contract) {
        return ToKey(contract._assetObject.get());
    }
    template <class T>
    static std::string GetKey(const ObjectInstantiateContract<T>& contract) {
        return ToKey(contract._copies.get());
    }
    // What names the pool that all contracts of one source object share. The pool keeps the anchor alive.
    static std::string GetSourceKey(const Object& source) { return ToKey(&source.GetAnchor()); }
    static std::string ToKey(const void* address) { return std::to_string(reinterpret_cast<uintptr_t>(address)); }

    const SceneObject& LoadAsset(const std::string& asset);
    // Activates a new instance, and returns its T.
    template <class T>
    T* Begin(SceneObject& object, const std::string& asset);
    Pool& GetPool(const std::string& asset);
    static SceneObject* Take(Pool& pool, SceneObject* parent);
    void Adopt(IAssetInstance& instance, const std::string& asset);
    static void HandBack(Pool& pool, IAssetInstance& instance);
    void RevokePool(const std::string& asset);

    Map<std::string, std::shared_ptr<Pool>> _pools;
    Map<std::string, std::exception_ptr> _failures;  // of templates that couldn't be read
    Map<std::string, std::function<void()>> _assetsToRevoke;
};

template <class T>
T* AssetsManager::TakeFromPool(const AddressableInstantiateContract<T>& contract, SceneObject* container) {
    SceneObject* waiting = Take(GetPool(GetKey(contract)), container ? container : contract.GetAssetContainer());
    return waiting ? waiting->GetComponent<T>() : nullptr;
}

template <class T>
Task<T*> AssetsManager::GetAsset(AddressableInstantiateContract<T> contract, SceneObject* container) {
    if constexpr (IsPoolable<T>)
        if (T* waiting = TakeFromPool(contract, container)) co_return waiting;

    if (!container) container = contract.GetAssetContainer();
    const Ref<SceneObject> parent = container;
    const std::string& asset = GetKey(contract);
    if (!_failures.Contains(asset)) co_await Content::Prepare(asset);
    if (container && !parent) throw Cancelled();
    co_return Begin<T>(SceneObject::InstantiateInactive(LoadAsset(asset), parent.Get()), asset);
}

template <class T>
Task<T*> AssetsManager::GetAsset(AddressableLoadContract<T> contract) {
    if (contract.AssetObject()) co_return contract.AssetObject();
    const std::string& asset = contract.GetAssetReference().GetName();
    co_await Content::Prepare(asset);
    try {
        *contract._assetObject = &Content::Borrow<T>(asset);
    } catch (const FormatError&) {
        // The caller gets none, and knows best what that means.
    }
    co_return contract.AssetObject();
}

template <class T>
Task<T*> AssetsManager::GetAsset(ObjectInstantiateContract<T> contract, SceneObject* container) {
    if (!container) container = contract.GetAssetContainer();
    const T& source = *contract._assetObject;
    const std::string key = GetSourceKey(source);
    if constexpr (IsPoolable<T>) {
        Pool& pool = GetPool(key);
        pool.source = &source;
        if (SceneObject* waiting = Take(pool, container)) co_return waiting->GetComponent<T>();
    }
    SceneObject* copy;
    if constexpr (std::same_as<T, SceneObject>)
        copy = &SceneObject::InstantiateInactive(source, container);
    else
        copy = &SceneObject::InstantiateInactive(source.GetObject(), container);
    std::erase_if(*contract._copies, [](const auto& earlier) { return !earlier; });
    contract._copies->emplace_back(copy);
    co_return Begin<T>(*copy, key);
}

template <class T>
void AssetsManager::RevokeAsset(const ObjectInstantiateContract<T>& contract) {
    if constexpr (IsPoolable<T>) {
        if (contract._assetObject) RevokePool(GetSourceKey(*contract._assetObject));
    } else {
        for (const auto& copy : *contract._copies)
            if (copy) copy->Destroy();
    }
}

template <class T>
T* AssetsManager::Begin(SceneObject& object, const std::string& asset) {
    T* instance;
    if constexpr (std::same_as<T, SceneObject>)
        instance = &object;
    else
        instance = object.GetComponent<T>();
    if constexpr (IsPoolable<T>)
        if (instance) Adopt(*instance, asset);
    object.SetActive(true);
    return instance;
}

}  // namespace game
