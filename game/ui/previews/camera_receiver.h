#pragma once
// A receiver takes an object from the DataManager when it is constructed. While it is enabled, from the next frame on,
// it also takes each object that is published under the same key.
#include <string>

#include "engine/scene/component.h"
#include "engine/tasks/task.h"
#include "game/names.h"

namespace engine {
class Camera;
class Canvas;
}  // namespace engine

namespace game {

class DataManager;
class FollowCamera;

// Gives a canvas the camera that draws it.
class CameraReceiver : public Component {
    REFLECTED(CameraReceiver, Component)
    static void Describe(Fields<CameraReceiver>& fields);

protected:
    void OnEnable() override { Subscribe().Forget(); }
    virtual void OnCameraReceiveHandler(Camera* camera);

private:
    void Construct(Needs needs);
    Task<> Subscribe();

    std::string _key;
    Ref<Canvas> _canvas;
    DataManager* _dataManager = nullptr;
    bool _isConstructed = false;
};

// Gives a FollowCamera the transform that it follows.
class LookPointReceiver : public Component {
    REFLECTED(LookPointReceiver, Component)
    static void Describe(Fields<LookPointReceiver>& fields);

protected:
    void OnEnable() override { Subscribe().Forget(); }
    // Takes what is to be followed, in spite of its name.
    virtual void OnCameraReceiveHandler(Transform* target);

private:
    void Construct(Needs needs);
    Task<> Subscribe();

    std::string _key;
    Ref<FollowCamera> _camera;
    DataManager* _dataManager = nullptr;
    bool _isConstructed = false;
};

}  // namespace game
