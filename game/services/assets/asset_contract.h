#pragma once
// A contract tells the AssetsManager which asset to provide, and how. Content writes the three kinds like this:
//
//     { "_assetReference": "screens/shop/row", "_assetContainer": "#Rows" }    instances of a template file
//     { "_assetReference": "sounds/voices/talk" }                              the asset itself
//     { "_assetObject": "#Row", "_assetContainer": "#Rows" }                   copies of an object that is at hand
#include <algorithm>
#include <memory>
#include <vector>

#include "engine/content/asset_reference.h"
#include "engine/scene/scene_object.h"
#include "game/names.h"

namespace game {

// T is the component that the caller wants of the instance, or the SceneObject itself.
template <class T>
class AddressableInstantiateContract {
public:
    AddressableInstantiateContract() = default;
    explicit AddressableInstantiateContract(std::string asset) : _assetReference(std::move(asset)) {}

    const AssetReference<T>& GetAssetReference() const { return _assetReference; }
    // Below which instances go when the caller doesn't say; none: at the top of the active scene.
    SceneObject* GetAssetContainer() const { return _assetContainer.Get(); }
    explicit operator bool() const { return static_cast<bool>(_assetReference); }
    friend bool operator==(const AddressableInstantiateContract&, const AddressableInstantiateContract&) = default;

    static void Describe(Fields<AddressableInstantiateContract>& fields) {
        fields("_assetReference", &AddressableInstantiateContract::_assetReference);
        fields("_assetContainer", &AddressableInstantiateContract::_assetContainer);
    }

private:
    AssetReference<T> _assetReference;
    Ref<SceneObject> _assetContainer;
};

// Loads an asset without making an instance. Copies of a contract count as the same contract.
template <class T>
class AddressableLoadContract {
public:
    AddressableLoadContract() = default;
    explicit AddressableLoadContract(AssetReference<T> asset) : _assetReference(std::move(asset)) {}

    const AssetReference<T>& GetAssetReference() const { return _assetReference; }
    T* AssetObject() const { return _assetObject->Get(); }  // none until it is loaded, and after it is revoked

    static void Describe(Fields<AddressableLoadContract>& fields) {
        fields("_assetReference", &AddressableLoadContract::_assetReference);
    }

private:
    friend class AssetsManager;

    AssetReference<T> _assetReference;
    std::shared_ptr<Ref<T>> _assetObject = std::make_shared<Ref<T>>();
};

// Copies a scene object, which it names directly or by its component T. Copies of a contract count as the same contract.
template <class T>
class ObjectInstantiateContract {
public:
    ObjectInstantiateContract() = default;
    explicit ObjectInstantiateContract(T& source) : _assetObject(&source) {}

    T* AssetObject() const { return _assetObject.Get(); }
    SceneObject* GetAssetContainer() const { return _assetContainer.Get(); }
    // How many of the objects that were made from this contract still exist.
    int32_t ObjectsCount() const {
        return static_cast<int32_t>(std::ranges::count_if(*_copies, [](const auto& copy) { return copy.Get(); }));
    }

    static void Describe(Fields<ObjectInstantiateContract>& fields) {
        fields("_assetObject", &ObjectInstantiateContract::_assetObject);
        fields("_assetContainer", &ObjectInstantiateContract::_assetContainer);
    }

private:
    friend class AssetsManager;
    using Copies = std::vector<Ref<SceneObject>>;

    Ref<T> _assetObject;
    Ref<SceneObject> _assetContainer;
    std::shared_ptr<Copies> _copies = std::make_shared<Copies>();
};

}  // namespace game
