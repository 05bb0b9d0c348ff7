/*
 * On each enable, gives the canvas the camera stored under the key and follows later changes until
 * it is disabled.
 */
#include "game/ui/framework/camera_receiver.h"

#include "engine/base/register.h"
#include "engine/render/camera.h"
#include "engine/ui/canvas.h"
#include "game/services/scene_data/data_manager.h"

namespace game {

REGISTER(CameraReceiver)
void CameraReceiver::Describe(Fields<CameraReceiver>& fields) { FIELDS(_key, _canvas); }

void CameraReceiver::OnEnable() {
    const auto receive = [this](Camera* camera) {
        // Without a camera the canvas keeps the one it had.
        if (camera) _canvas->SetCamera(camera);
    };
    WhileEnabled(_dataManager->SubscribeToDataUpdates<Camera>(_key, receive));
    receive(_dataManager->GetData<Camera>(_key));
}

}  // namespace game
