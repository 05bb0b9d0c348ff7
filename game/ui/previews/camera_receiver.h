#pragma once
// A receiver takes an object from the DataManager when it is constructed. While it is enabled, from the next frame on,
// it also takes each object that is published under the same key.
#include <string>

#include "engine/base/register.h"
#include "engine/render/camera.h"
#include "engine/tasks/waits.h"
#include "engine/ui/canvas.h"
#include "game/services/scene_data/data_manager.h"
#include "game/ui/previews/follow_camera.h"

namespace game {

template <class T>
class DataReceiver : public Component {
    REFLECTED_TEMPLATE(DataReceiver, Component)
    static void Describe(Fields<DataReceiver>& fields) { FIELDS(_key); }

protected:
    void OnEnable() override { Subscribe().Forget(); }
    // Takes what has been published, which isn't always a camera.
    virtual void OnCameraReceiveHandler(T* object) {
        if (object) Use(object);
    }
    virtual void Use(T* object) = 0;  // or none, while nothing is published

private:
    void Construct(Needs needs) {
        needs(_dataManager);
        Use(_dataManager->GetData<T>(_key));
        _isConstructed = true;
    }
    Task<> Subscribe() {
        co_await Until([this] { return _isConstructed; }, UntilDisabled());
        WhileEnabled(
            _dataManager->SubscribeToDataUpdates<T>(_key, [this](T* object) { OnCameraReceiveHandler(object); }));
    }

    std::string _key;
    DataManager* _dataManager = nullptr;
    bool _isConstructed = false;
};

// Gives a canvas the camera that draws it.
class CameraReceiver : public DataReceiver<Camera> {
    REFLECTED(CameraReceiver, DataReceiver<Camera>)
    static void Describe(Fields<CameraReceiver>& fields) { FIELDS(_canvas); }

    void Use(Camera* camera) override { _canvas->SetCamera(camera); }

    Ref<Canvas> _canvas;
};

// Gives a FollowCamera the transform that it follows.
class LookPointReceiver : public DataReceiver<Transform> {
    REFLECTED(LookPointReceiver, DataReceiver<Transform>)
    static void Describe(Fields<LookPointReceiver>& fields) { FIELDS(_camera); }

    void Use(Transform* target) override { _camera->follow = target; }

    Ref<FollowCamera> _camera;
};

}  // namespace game
