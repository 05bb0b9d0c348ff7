#pragma once
#include <string>

#include "engine/scene/component.h"
#include "game/names.h"

namespace engine {
class Canvas;
}

namespace game {

class DataManager;

// Gives a canvas the camera that the DataManager has under a key, and each that comes in its place.
class CameraReceiver : public Component {
    REFLECTED(CameraReceiver, Component)
    static void Describe(Fields<CameraReceiver>& fields);

protected:
    void OnEnable() override;

private:
    void Construct(Needs needs) { needs(_dataManager); }

    std::string _key;
    Ref<Canvas> _canvas;
    DataManager* _dataManager = nullptr;
};

}  // namespace game
