#pragma once
// Publish something of a scene in the DataManager: { "type": "CameraProvider", "_id": "Main Camera", "_object": "#Camera" }.
// For another class: an ordinary class derived from DataProvider<T>, as below.
#include "engine/base/register.h"
#include "engine/render/camera.h"
#include "engine/scene/scene_object.h"
#include "game/services/scene_data/data_manager.h"

namespace game {

template <class T>
class DataProvider : public Component {
    REFLECTED_TEMPLATE(DataProvider, Component)
    static void Describe(Fields<DataProvider>& fields) { FIELDS(_id, _object); }

protected:
    void OnEnable() override { Publish(); }

private:
    // So that others find it before anything of the scene is active.
    void Construct(Needs needs) {
        needs(_dataManager);
        Publish();
    }
    void Publish() { _dataManager->SetData<T>(_id, _object.Get()); }

    std::string _id;
    Ref<T> _object;
    DataManager* _dataManager = nullptr;
};

class CameraProvider : public DataProvider<Camera> {
    REFLECTED(CameraProvider, DataProvider<Camera>)
};
class TransformProvider : public DataProvider<Transform> {
    REFLECTED(TransformProvider, DataProvider<Transform>)
};
class ObjectProvider : public DataProvider<SceneObject> {
    REFLECTED(ObjectProvider, DataProvider<SceneObject>)
};

}  // namespace game
