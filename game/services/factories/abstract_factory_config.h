#pragma once
// Factories are configs: tables of what can be spawned, and the functions that spawn it. Most work in the same way:
//
//     Task<Device*> DevicesFactory::SpawnDevice(Contract contract, const ItemData& data, SceneObject* parent) {
//         return Spawn(std::move(contract), parent, [&data](Device& device) { device.ApplyDataAttributes(data); });
//     }
//
// The set-up runs when the template has been loaded, so what it refers to must last until then, as definitions do.
#include "engine/content/asset.h"
#include "engine/tasks/waits.h"
#include "game/services/assets/assets_manager.h"

namespace engine {
class Scene;
}

namespace game {

class AbstractFactoryConfig : public Asset {
    REFLECTED(AbstractFactoryConfig, Asset)
public:
    // The inactive object of a scene below which instances are set up. It is made at the first request.
    static SceneObject& GetContainerForScene(Scene& scene);

protected:
    AssetsManager& GetAssets() const { return *_assetsManager; }
    static SceneObject& GetSpawnContainer();  // of the active scene

    // Returns an instance that `setUp` has prepared. Below a parent it is active from the start; without one it is set up
    // while it is inactive, and then stands at the top of the active scene. The caller gets it a frame later, when it has
    // already begun to move. When the set-up fails, the instance is handed back before the caller gets the exception.
    template <class T, class SetUp>
    Task<T*> Spawn(AddressableInstantiateContract<T> contract, SceneObject* parent, SetUp setUp) {
        _assetsManager->EnqueueContract(contract);
        const Ref<T> instance = co_await SpawnAtOnce(contract, parent, std::move(setUp));
        co_await StartOfFrame();
        co_return instance.Get();
    }
    // The same without the frame, and the contract stays until somebody revokes it.
    template <class T, class SetUp>
    Task<T*> SpawnAtOnce(AddressableInstantiateContract<T> contract, SceneObject* parent, SetUp setUp) {
        T* instance = co_await _assetsManager->GetAsset(contract, parent ? parent : &GetSpawnContainer());
        if (!instance) co_return nullptr;
        Prepare(*instance, setUp);
        instance->GetObject().SetParent(parent);
        co_return instance;
    }
    template <class T, class SetUp>
    static void Prepare(T& instance, const SetUp& setUp) {
        try {
            setUp(instance);
        } catch (...) {
            instance.Release();
            throw;
        }
    }

private:
    void Construct(Needs needs) { needs(_assetsManager); }

    AssetsManager* _assetsManager = nullptr;
};

}  // namespace game
