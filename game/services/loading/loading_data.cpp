/*
 * Binds the fields of the loading data to the names under which they are read; these names belong
 * to the data format, so renaming one means changing the stored data too.
 */
#include "game/services/loading/loading_data.h"

#include "engine/base/register.h"

namespace game {

REGISTER(LoadingData)

void LoadingParameters::Describe(Fields<LoadingParameters>& fields) {
    fields("_assetReference", &LoadingParameters::_assetReference);
    fields("_loadSceneMode", &LoadingParameters::_loadSceneMode)("_isActive", &LoadingParameters::_isActive);
    fields("_isUnloadable", &LoadingParameters::_isUnloadable);
}
void LoadingData::Describe(Fields<LoadingData>& fields) {
    fields("_loadingParameters", &LoadingData::_loadingParameters);
    fields("_preloadContracts", &LoadingData::_preloadContracts);
}

}  // namespace game
