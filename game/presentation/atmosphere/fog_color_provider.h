#pragma once
// Paints the main camera's background in the colour of the fog of war, so that the level has no visible end.
#include "engine/scene/component.h"
#include "game/names.h"

namespace engine {
class Camera;
}

namespace game {

class DataManager;
class LightingController;

class FogColorProvider : public Component {
    REFLECTED(FogColorProvider, Component)
    static void Describe(Fields<FogColorProvider>& fields);

public:
    static constexpr std::string_view Key = "Main Camera";

protected:
    void OnEnable() override;
    virtual void OnCameraReceiveHandler(Camera* camera);

private:
    void Construct(Needs needs) { needs(_dataManager); }

    Ref<LightingController> lightingController;
    DataManager* _dataManager = nullptr;
};

}  // namespace game
