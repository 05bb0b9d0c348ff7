#pragma once
// The camera of a duel: behind the player while he hides, in his scope, at whoever falls, at the winner.
#include "engine/render/camera.h"
#include "engine/tasks/sequences.h"
#include "game/core/bootable_instance.h"

namespace game {
class DataManager;
}

namespace game::Legacy {

enum class CameraPhase : int32_t { FollowPlayer, Aim, BeforeAim, FollowDamagedPlayer, FollowDamagedEnemy, Win };

class CameraController : public BootableInstance {
    REFLECTED(CameraController, BootableInstance)
    static void Describe(Fields<CameraController>& fields);

public:
    Camera* GameCamera() const { return _camera.Get(); }

    void SetPhase(CameraPhase phase);
    // Where the player leans to while he hides: -1 to 1 on each axis.
    void SetDirections(vec2 joyDir) { _joyDirection = joyDir; }
    // Turns the scope at the next step: degrees to the right and up.
    void Swipe(vec2 aimDir) { _aimDirection = aimDir; }
    // So that the scope reaches all of a plane ahead and no more: metres, relative to the middle of the plane.
    void CalculateMaxAngles(float planeDistance, vec2 heightRange, vec2 widthRange);

private:
    static constexpr vec2 StartRotation{0, -1.5f};  // of the scope in each turn

    void Construct(DataManager& dataManager);
    void Place(const Transform& origin, const vec3& degrees, float view);  // the holder
    void ResetRig();

    Task<> FollowPayer();
    Task<> Aim();
    Task<> FollowDamagedBody(const Transform& chest);
    Task<> Win();

    Ref<Transform> _playerOrigin, _enemyOrigin;
    Ref<Transform> _playerChest, _enemyChest;
    Ref<Transform> _cameraHolder;  // stands at a fighter; the camera is below it
    Ref<Transform> _cameraT;
    Ref<Camera> _camera;

    vec2 _yPosRange{2, 3};  // height of the camera behind the player, metres
    float _zPos = -16;
    vec3 _followModeRotation{8, 0, 0};
    float _normalCameraView = 62;  // degrees
    vec3 _aimMidPos{0.5f, 2.25f, 0};
    vec3 _aimFinalPos{0, 2.25f, 2};  // in the scope
    vec2 _FOVRange{5, 60};
    float _normalShadowDistance = 25;  // metres
    float _lookSmoothness = 4;

    CameraPhase _phase = CameraPhase::FollowPlayer;
    SequenceId _currentCor = 0;
    vec2 _joyDirection{0};
    vec2 _aimDirection{0};
    vec2 _currentRotation = StartRotation;  // degrees to the right and up
    vec2 _rotationLimitsX{0}, _rotationLimitsY{0};
    float _aimCameraView = 10;  // degrees
    float _zoomShadowDistance = 240;
};

}  // namespace game::Legacy
