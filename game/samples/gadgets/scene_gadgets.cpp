/*
 * Each component here reads input, the clock or the physics world in its own callback and writes
 * the result straight to a transform, a material or a label. They share no state and don't call
 * each other. Input axes are created in OnCreate, so they exist before an update reads them. FPS
 * alone works in sequences instead of updates.
 */
#include "game/samples/gadgets/scene_gadgets.h"

#include "engine/application.h"
#include "engine/base/clock.h"
#include "engine/base/numbers.h"
#include "engine/base/register.h"
#include "engine/physics/physics_world.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/waits.h"

namespace game {
REGISTER(NewBehaviourScript)
REGISTER(AimBounds)

// ---- TargetMovement

REGISTER(TargetMovement)
void TargetMovement::Describe(Fields<TargetMovement>& fields) { FIELDS(_speed, _transform); }

void TargetMovement::OnFixedUpdate() {
    const vec3 direction(_axes->Get("Horizontal"), _axes->Get("Vertical"), 0);
    // The step isn't multiplied by a time, so the pace depends on the rate of fixed steps: a speed
    // of 0.1 at 50 steps a second gives 5 metres a second.
    _transform->SetPosition(_transform->GetPosition() + direction * _speed);
}

// ---- CameraRotation

REGISTER(CameraRotation)
void CameraRotation::Describe(Fields<CameraRotation>& fields) { FIELDS(_rotationRoot, _speed); }

void CameraRotation::OnCreate() {
    _axes.emplace();
    if (!_rotationRoot) _rotationRoot = &GetObject();
}

void CameraRotation::OnUpdate() {
    const vec3 turn(-_axes->Get("Mouse Y"), _axes->Get("Mouse X"), 0);
    _rotationRoot->GetTransform().SetEulerAngles(GetTransform().GetEulerAngles() + turn * _speed);
}

// ---- Zoom

REGISTER(Zoom)
void Zoom::Describe(Fields<Zoom>& fields) { FIELDS(_zoomMaterial, _zoomSpeed); }

void Zoom::OnUpdate() {
    // The material itself holds the current factor. From 1.2, a wheel value of -0.5 at speed 1
    // gives 0.7, which is raised to 1.
    const float factor = _zoomMaterial->GetFloat(Factor) + _axes->Get("Mouse ScrollWheel") * _zoomSpeed;
    _zoomMaterial->SetFloat(Factor, std::max(factor, 1.f));
}

// ---- GuideEnemyArrow

REGISTER(GuideEnemyArrow)
void GuideEnemyArrow::Describe(Fields<GuideEnemyArrow>& fields) { FIELDS(target, amplitude, frequency); }

void GuideEnemyArrow::OnStart() {
    const auto& children = GetObject().GetChildren();
    if (!target && !children.empty()) target = &children.front()->GetTransform();
    // The rest position is taken once, before the first swing. OnUpdate offsets from it and never
    // from the current position, so the arrow can't drift.
    if (target) _startLocalPos = target->GetLocalPosition();
    _active = true;
}

void GuideEnemyArrow::OnUpdate() {
    if (!_active || !target) return;
    const auto swing = static_cast<float>(std::sin(Clock::Current().GetTime() * frequency));
    target->SetLocalPosition(_startLocalPos + vec3(0, amplitude * swing, 0));
}

void GuideEnemyArrow::Activate(bool isActive) {
    _active = isActive;
    if (target) target->GetObject().SetActive(isActive);
}

// ---- Laser3D

REGISTER(Laser3D)
void Laser3D::Describe(Fields<Laser3D>& fields) { FIELDS(laserRange); }

void Laser3D::ActivateLaser(bool isActive) {
    _active = isActive;
    // Zero scale hides the beam. Switching on sets no scale here; the next OnUpdate does.
    if (!isActive) GetTransform().SetLocalScale(vec3(0));
}

void Laser3D::OnUpdate() {
    if (!_active) return;
    const Ray ray{GetTransform().GetPosition(), GetTransform().GetForward()};
    const std::optional<RayHit> hit = Application::Current().physics->RayCast(ray, laserRange);
    // A hit at 12 metres gives a z scale of 12, and no hit gives the full range. This matches the
    // distance for a mesh one unit long.
    GetTransform().SetLocalScale({1, 1, hit ? hit->distance : laserRange});
}

// ---- FPS

REGISTER(FPS)
void FPS::Describe(Fields<FPS>& fields) { FIELDS(t, count); }

Task<> FPS::Count() {
    constexpr float Interval = 0.2f;  // seconds
    while (true) {
        // The unscaled delta keeps the figure true when game time is slowed or paused. A frame of
        // 0.016 seconds shows 62, and a delta of 0 shows 0 instead of dividing by it.
        const float frame = Clock::Current().GetUnscaledDelta();
        count = frame > 0 ? std::trunc(1 / frame) : 0;
        t->SetText(std::to_string(ToInteger(count)));
        co_await Seconds(Interval);
    }
}

Task<> FPS::ConfigureFrameRate() {
#ifdef __ANDROID__
    constexpr float FrameRate = 40;
#else
    constexpr float FrameRate = 50;
#endif
    co_await Seconds(1);
    Application::Current().frameRate = FrameRate;
}

}  // namespace game
