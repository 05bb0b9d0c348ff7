#pragma once
// The camera of a duel.
#include "engine/render/camera.h"
#include "game/core/bootable_instance.h"

namespace game::Legacy {

enum class CameraPhase : int32_t { FollowPlayer, Aim, BeforeAim, FollowDamagedPlayer, FollowDamagedEnemy, Win };

class CameraController : public BootableInstance {
    REFLECTED(CameraController, BootableInstance)
public:
    Camera* GameCamera() const { return _camera.Get(); }
    void SetPhase(CameraPhase /*phase*/) {}
    void SetDirections(vec2 /*joyDir*/) {}
    void Swipe(vec2 /*aimDir*/) {}  // degrees, applied at its next step
    // How far the aim can turn so that it reaches all of the other side.
    void CalculateMaxAngles(float /*planeDistance*/, vec2 /*heightRange*/, vec2 /*widthRange*/) {}

private:
    Ref<Camera> _camera;
};

}  // namespace game::Legacy
