/*
 * Gives the main camera the fog's colour as background, whether the camera is registered before or
 * after this component is enabled.
 */
#include "game/presentation/atmosphere/fog_color_provider.h"

#include "engine/base/register.h"
#include "engine/render/camera.h"
#include "game/presentation/atmosphere/lighting_controller.h"
#include "game/services/scene_data/data_manager.h"

namespace game {

REGISTER(FogColorProvider)
void FogColorProvider::Describe(Fields<FogColorProvider>& fields) { FIELDS(lightingController); }

void FogColorProvider::OnEnable() {
    // Covers a camera that is already there; null is ignored, and the subscription below brings
    // later ones.
    OnCameraReceiveHandler(_dataManager->GetData<Camera>(Key));
    WhileEnabled(
        _dataManager->SubscribeToDataUpdates<Camera>(Key, [this](Camera* camera) { OnCameraReceiveHandler(camera); }));
}

void FogColorProvider::OnCameraReceiveHandler(Camera* camera) {
    if (camera) camera->backgroundColor = lightingController->FogColor();
}

}  // namespace game
