/*
 * Publishes the wind's direction, speed and sway settings as global shader values, once at
 * creation and again when the object has turned noticeably.
 */
#include "game/presentation/atmosphere/weather_controller.h"

#include "engine/base/register.h"
#include "engine/render/graphics.h"
#include "engine/scene/transform.h"

namespace game {

REGISTER(WeatherController)
void WeatherController::Describe(Fields<WeatherController>& fields) {
    FIELDS(speed, treeSwayStutterInfluence, treeSwayStutter, treeSwaySpeed, treeSwayDisp);
    FIELDS(branchesDisp, leavesWiggleDisp, leavesWiggleSpeed);
}

void WeatherController::OnCreate() {
    _direction = GetTransform().GetForward();
    UpdateParameters();
}

void WeatherController::OnUpdate() {
    constexpr float LeastTurn = 0.00001f;
    const vec3 forward = GetTransform().GetForward(), turn = forward - _direction;
    // Squared lengths are compared, which saves a square root. _direction is the direction last
    // sent, not that of the last frame, so slow turns add up: after two steps of 0.000006 the
    // difference is 0.000012, which is over the limit, and the values are sent.
    if (glm::dot(turn, turn) < LeastTurn * LeastTurn) return;
    UpdateParameters();
    _direction = forward;
}

void WeatherController::UpdateParameters() {
    ShaderValues& globals = Graphics::Current().values;
    globals.SetVector("_wind_dir", {GetTransform().GetForward(), speed});
    globals.SetVector("_wind_swing", {treeSwayStutterInfluence, treeSwayStutter, treeSwaySpeed, treeSwayDisp});
    globals.SetVector("_wind_wiggle", {branchesDisp, leavesWiggleDisp, leavesWiggleSpeed, 0});
}

}  // namespace game
