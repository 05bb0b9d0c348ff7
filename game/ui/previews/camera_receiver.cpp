#include "game/ui/previews/camera_receiver.h"

#include "engine/base/register.h"
#include "engine/render/camera.h"
#include "engine/tasks/waits.h"
#include "engine/ui/canvas.h"
#include "game/services/scene_data/data_manager.h"
#include "game/ui/previews/follow_camera.h"

namespace game {

REGISTER(CameraReceiver)
void CameraReceiver::Describe(Fields<CameraReceiver>& fields) { FIELDS(_key, _canvas); }

void CameraReceiver::Construct(Needs needs) {
    needs(_dataManager);
    _canvas->SetCamera(_dataManager->GetData<Camera>(_key));
    _isConstructed = true;
}

Task<> CameraReceiver::Subscribe() {
    co_await Until([this] { return _isConstructed; }, UntilDisabled());
    WhileEnabled(
        _dataManager->SubscribeToDataUpdates<Camera>(_key, [this](Camera* camera) { OnCameraReceiveHandler(camera); }));
}

void CameraReceiver::OnCameraReceiveHandler(Camera* camera) {
    if (camera) _canvas->SetCamera(camera);
}

REGISTER(LookPointReceiver)
void LookPointReceiver::Describe(Fields<LookPointReceiver>& fields) { FIELDS(_key, _camera); }

void LookPointReceiver::Construct(Needs needs) {
    needs(_dataManager);
    _camera->follow = _dataManager->GetData<Transform>(_key);
    _isConstructed = true;
}

Task<> LookPointReceiver::Subscribe() {
    co_await Until([this] { return _isConstructed; }, UntilDisabled());
    WhileEnabled(_dataManager->SubscribeToDataUpdates<Transform>(
        _key, [this](Transform* target) { OnCameraReceiveHandler(target); }));
}

void LookPointReceiver::OnCameraReceiveHandler(Transform* target) {
    if (target) _camera->follow = target;
}

}  // namespace game
