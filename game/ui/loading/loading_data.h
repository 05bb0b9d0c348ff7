#pragma once
// Scenes that come and go together: the menu's, the duel's. Each is a template whose root becomes the scene's.
#include <vector>

#include "engine/content/asset.h"
#include "engine/content/asset_reference.h"
#include "game/services/assets/asset_contract.h"

namespace game {

enum class LoadSceneMode : uint8_t { Single, Additive };  // in place of all others, or beside them

struct LoadingParameters {
    AssetReference<SceneObject> _assetReference;
    LoadSceneMode _loadSceneMode = LoadSceneMode::Additive;
    bool _isActive = false;      // new objects go there
    bool _isUnloadable = false;  // it stays when its set goes

    static void Describe(Fields<LoadingParameters>& fields);
};

class LoadingData : public Asset {
    REFLECTED(LoadingData, Asset)
    static void Describe(Fields<LoadingData>& fields);

public:
    const std::vector<LoadingParameters>& GetLoadingParameters() const { return _loadingParameters; }
    // What the scenes will make instances of.
    const std::vector<AddressableInstantiateContract<SceneObject>>& GetPreloadContracts() const {
        return _preloadContracts;
    }

private:
    std::vector<LoadingParameters> _loadingParameters;
    std::vector<AddressableInstantiateContract<SceneObject>> _preloadContracts;
};

}  // namespace game
