#pragma once
// What the AssetsManager shall make instances of: { "_assetReference": "screens/shop/row", "_assetContainer": "#Rows" }.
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

}  // namespace game
