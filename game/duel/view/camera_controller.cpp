/*
 * Moves a camera on a two-part rig: the holder stands at a fighter and turns, and the camera sits
 * below it at an offset. SetPhase stops the running sequence, puts the rig in place and, except
 * before aiming, starts the sequence that moves it from then on. Directions and swipes are merely
 * stored by their setters and take effect at the next step of the sequence that reads them. The
 * limits and the zoom of the scope come from CalculateMaxAngles, which has to run before the scope
 * is up.
 */
#include "game/duel/view/camera_controller.h"

#include "engine/base/clock.h"
#include "engine/base/register.h"
#include "engine/render/graphics.h"
#include "engine/scene/transform.h"
#include "engine/space/rotation.h"
#include "engine/tasks/waits.h"
#include "game/services/scene_data/data_manager.h"

namespace game::Legacy {

namespace {

constexpr float TimeIntoScope = 0.3f;  // seconds
constexpr float ScopeView = 1700;      // degrees times metres
constexpr float ShadowsBeyond = 40;    // metres
constexpr float HolderFollows = 0.1f;  // of the way, each fixed step
constexpr float CameraFollows = 0.02f;
constexpr float SideLean = 2;  // metres
constexpr vec3 BesideTheFallen(0, 5, -7);
constexpr vec3 BesideTheWinner(0, 1, -7);

void SetShadowDistance(float metres) { Graphics::Current().GetQuality().shadowDistance = metres; }

quat LookAt(const Transform& from, const Transform& target) {
    return LookRotation(target.GetPosition() - from.GetPosition());
}

}  // namespace

REGISTER(CameraController)
void CameraController::Describe(Fields<CameraController>& fields) {
    FIELDS(_playerOrigin, _enemyOrigin, _playerChest, _enemyChest, _cameraHolder, _cameraT, _camera, _yPosRange);
    FIELDS(_zPos, _followModeRotation, _normalCameraView, _aimMidPos, _aimFinalPos, _FOVRange, _normalShadowDistance);
    FIELDS(_lookSmoothness);
}

void CameraController::Construct(DataManager& dataManager) { dataManager.SetData("CameraController", this); }

void CameraController::SetPhase(CameraPhase phase) {
    // Two sequences at once would both write the same transforms.
    StopSequence(_currentCor);
    _phase = phase;
    switch (phase) {
        case CameraPhase::FollowPlayer:
            ResetRig();
            _camera->fieldOfView = _normalCameraView;
            // Aim and BeforeAim leave this alone, so a further shot in the same turn starts from
            // where the last one was aimed.
            _currentRotation = StartRotation;
            _currentCor = StartSequence(FollowPayer());
            break;
        case CameraPhase::Aim:
            _currentCor = StartSequence(Aim());
            break;
        case CameraPhase::BeforeAim:
            ResetRig();
            _cameraT->SetLocalRotation(NoRotation);
            _cameraHolder->SetLocalRotation(Euler(_followModeRotation));
            break;
        case CameraPhase::FollowDamagedPlayer:
            Place(*_playerOrigin, vec3(0), _normalCameraView);
            _currentCor = StartSequence(FollowDamagedBody(*_playerChest));
            break;
        case CameraPhase::FollowDamagedEnemy:
            Place(*_enemyOrigin, {0, -165, 0}, 70);
            _currentCor = StartSequence(FollowDamagedBody(*_enemyChest));
            break;
        case CameraPhase::Win:
            Place(*_playerOrigin, {0, 165, 0}, _normalCameraView);
            _currentCor = StartSequence(Win());
            break;
    }
}

void CameraController::ResetRig() {
    SetShadowDistance(_normalShadowDistance);
    _cameraHolder->SetPosition(_playerOrigin->GetPosition());
    _cameraT->SetLocalPosition({0, _yPosRange.x, _zPos});
}

// In the phases that use this, the camera is then turned towards a chest, so the degrees decide on
// which side of the fighter it stands, not where it looks.
void CameraController::Place(const Transform& origin, const vec3& degrees, float view) {
    SetShadowDistance(_normalShadowDistance);
    _cameraHolder->SetPosition(origin.GetPosition());
    _cameraHolder->SetLocalRotation(Euler(degrees));
    _camera->fieldOfView = view;
}

Task<> CameraController::FollowPayer() {
    while (true) {
        _cameraHolder->SetLocalRotation(Euler(_followModeRotation));
        _cameraT->SetLocalRotation(NoRotation);
        // A fixed share of the remaining way per step, which is why this runs in fixed steps: in
        // frames, the speed would depend on the frame rate. After ten steps about 65% of the way
        // is done.
        _cameraHolder->SetPosition(Lerp(_cameraHolder->GetPosition(), _playerOrigin->GetPosition(), HolderFollows));
        // Maps -1 to 1 onto the range of heights: with 2 to 3 m, a centred stick gives 2.5 m.
        const float height = Lerp(_yPosRange.x, _yPosRange.y, Clamp01((_joyDirection.y + 1) / 2));
        _cameraT->SetLocalPosition(
            Lerp(_cameraT->GetLocalPosition(), vec3(SideLean * _joyDirection.x, height, _zPos), CameraFollows));
        co_await FixedStep();
    }
}

Task<> CameraController::Aim() {
    _cameraT->SetLocalRotation(NoRotation);
    const vec3 start = _cameraT->GetLocalPosition();
    const float step = Clock::Current().GetFixedStep();
    // Adding up steps loses a little. One step too many, and the edge of the scope would appear before its view.
    for (float time = 0; time < TimeIntoScope - step / 2;) {
        time += step;
        _cameraT->SetLocalPosition(Lerp(start, _aimMidPos, Clamp01(time / TimeIntoScope)));
        co_await FixedStep();
    }

    _cameraT->SetLocalPosition(_aimFinalPos);
    // The view changes in one go, at the end of the way into the scope, and not gradually along
    // it.
    _camera->fieldOfView = _aimCameraView;
    SetShadowDistance(_zoomShadowDistance);
    while (true) {
        // Taking the swipe out makes it count once; left in place, it would turn the scope again
        // at every step.
        _currentRotation += std::exchange(_aimDirection, vec2(0));
        // The stored angle itself is clamped, so swiping on past an edge builds up nothing that
        // would have to be swiped back first.
        _currentRotation.x = std::clamp(_currentRotation.x, _rotationLimitsX.x, _rotationLimitsX.y);
        _currentRotation.y = std::clamp(_currentRotation.y, _rotationLimitsY.x, _rotationLimitsY.y);
        // A positive turn about x looks down, hence the minus for an angle that counts upwards.
        _cameraHolder->SetLocalRotation(Euler(-_currentRotation.y, _currentRotation.x, 0));
        co_await FixedStep();
    }
}

void CameraController::CalculateMaxAngles(float planeDistance, vec2 heightRange, vec2 widthRange) {
    const vec3 forward = _cameraHolder->GetForward();
    const vec3 eye = _cameraHolder->GetPosition() + _aimFinalPos;
    const auto angleTo = [&](const vec3& offset) {
        return AngleBetween(forward, _cameraHolder->GetPosition() + forward * planeDistance + offset - eye);
    };
    const float up = angleTo(WorldUp * heightRange.x);
    _rotationLimitsY = {-up, up};
    _rotationLimitsX = {-angleTo(WorldRight * widthRange.x), angleTo(WorldRight * widthRange.y)};
    // A view in inverse proportion to the distance shows about the same piece of the plane, some
    // 30 m: 17 degrees at 100 m, 8.5 at 200 m. At 20 m the 85 degrees are cut to the upper limit,
    // 60 by default.
    _aimCameraView = std::clamp(ScopeView / planeDistance, _FOVRange.x, _FOVRange.y);
    _zoomShadowDistance = planeDistance + ShadowsBeyond;
}

Task<> CameraController::FollowDamagedBody(const Transform& chest) {
    _cameraT->SetLocalPosition(BesideTheFallen);
    while (true) {
        _cameraT->SetRotation(LookAt(*_cameraT, chest));
        co_await FixedStep();
    }
}

Task<> CameraController::Win() {
    _cameraT->SetLocalPosition(BesideTheWinner);
    // Looks straight at him first, so that the smooth following below doesn't begin with a swing
    // from the previous phase.
    _cameraT->SetRotation(LookAt(*_cameraT, *_playerChest));
    while (true) {
        co_await NextFrame();
        // Independent of the frame rate: with a smoothness of 4, about 63% of the turn is done in
        // a quarter of a second.
        const float part = 1 - std::exp(-_lookSmoothness * Clock::Current().GetDelta());
        _cameraT->SetRotation(Slerp(_cameraT->GetRotation(), LookAt(*_cameraT, *_playerChest), part));
    }
}

}  // namespace game::Legacy
