/*
 * Each frame, the joystick's direction is turned into a horizontal vector relative to the camera
 * and stored in an attribute of the unit. OnEnable fetches both sources from the data registry,
 * and OnUpdate only reads them.
 */
#include "game/samples/framework/movement/input_axis_controller.h"

#include "engine/base/register.h"
#include "engine/render/camera.h"
#include "engine/space/rotation.h"
#include "game/combat/combat_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/core/ids/constants.h"
#include "game/core/utilities/movement_math.h"
#include "game/samples/framework/movement/joystick.h"
#include "game/services/scene_data/data_manager.h"

namespace game {

REGISTER(GameplayController)
REGISTER(InputAxisController)
void InputAxisController::Describe(Fields<InputAxisController>& fields) { FIELDS(_attributable); }

void InputAxisController::OnEnable() {
    _joystick = _dataManager->GetData<Joystick>(Constants::JoystickID);
    _mainCamera = _dataManager->GetData<Camera>(Constants::MainCameraId);
    // The subscription replaces the camera fetched above whenever the registry reports another
    // one.
    WhileEnabled(_dataManager->SubscribeToDataUpdates<Camera>(Constants::MainCameraId,
                                                              [this](Camera* camera) { _mainCamera = camera; }));
}

void InputAxisController::OnUpdate() {
    constexpr float FullDeflection = 0.5f;  // Beyond this, the stick counts as pushed all the way.
    // Without a joystick or a camera, the attribute keeps its last value.
    if (!_joystick || !_mainCamera) return;
    vec2 stick = _joystick->Direction();
    // A stick at (0.6, 0) becomes (1, 0), while (0.3, 0) stays as it is.
    if (glm::length(stick) > FullDeflection) stick = Normalize(stick);

    const Transform& camera = _mainCamera->GetTransform();
    // The stick first stands upright, facing as the camera does, and is then laid down by a
    // quarter turn about the camera's right axis. With an unrotated camera, (0, 1) stands as (0,
    // 1, 0) and comes down to (0, 0, 1).
    const vec3 upright = LookRotation(ExcludeY(camera.GetForward())) * vec3(stick, 0);
    _attributable->SetValue<VariablesTag, InputAxisAttribute>(ExcludeY(AngleAxis(90, camera.GetRight()) * upright));
}

}  // namespace game
