#pragma once
// The wind, which blows along its object's forward direction. It moves the meshes whose material has the switch
// _WIND_INFLUENCE (content/shaders/plants.glsl).
#include "engine/scene/component.h"
#include "engine/space/math.h"
#include "game/names.h"

namespace game {

class WeatherController : public Component {
    REFLECTED(WeatherController, Component)
    static void Describe(Fields<WeatherController>& fields);

public:
    float speed = 5;  // metres a second at which gusts travel
    float treeSwayStutterInfluence = 0.2f;
    float treeSwayStutter = 0.5f;
    float treeSwaySpeed = 1;
    float treeSwayDisp = 0.75f;  // metres, as are the other displacements
    float branchesDisp = 0.025f;
    float leavesWiggleDisp = 0.1f;
    float leavesWiggleSpeed = 1.75f;

    // Hands the fields to the shaders. The controller does so by itself only when it is created and when it turns.
    void UpdateParameters();

protected:
    void OnCreate() override;
    void OnUpdate() override;

private:
    vec3 _direction{0};
};

}  // namespace game
