/*
 * Registers the set of scenes as an asset type and names the fields of the set and its scenes.
 */
#include "game/ui/loading/loading_data.h"

#include "engine/base/register.h"

namespace game {

REGISTER(LoadingData)

void LoadingParameters::Describe(Fields<LoadingParameters>& fields) {
    FIELDS(_assetReference, _loadSceneMode, _isActive, _isUnloadable);
}
void LoadingData::Describe(Fields<LoadingData>& fields) { FIELDS(_loadingParameters, _preloadContracts); }

}  // namespace game
