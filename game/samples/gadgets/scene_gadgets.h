#pragma once
// These small components serve test scenes. Each works alone, and no service knows them.
#include <optional>

#include "engine/input/input_axes.h"
#include "engine/render/material.h"
#include "engine/scene/transform.h"
#include "engine/ui/label.h"
#include "game/names.h"

namespace game {

// The arrow keys move a transform along x and y of the world.
class TargetMovement : public Component {
    REFLECTED(TargetMovement, Component)
    static void Describe(Fields<TargetMovement>& fields);

protected:
    void OnCreate() override { _axes.emplace(); }
    void OnFixedUpdate() override;

private:
    float _speed = 0;  // metres in each fixed step
    Ref<Transform> _transform;
    std::optional<InputAxes> _axes;
};

// The pointer turns an object.
class CameraRotation : public Component {
    REFLECTED(CameraRotation, Component)
    static void Describe(Fields<CameraRotation>& fields);

protected:
    void OnCreate() override;
    void OnUpdate() override;

private:
    Ref<SceneObject> _rotationRoot;  // Without one, the component's own object turns.
    float _speed = 1;
    std::optional<InputAxes> _axes;
};

// The wheel changes the magnification of a material, which never falls below 1.
class Zoom : public Component {
    REFLECTED(Zoom, Component)
    static void Describe(Fields<Zoom>& fields);

public:
    static constexpr std::string_view Factor = "_Factor";

protected:
    void OnCreate() override { _axes.emplace(); }
    void OnStart() override { _zoomMaterial->SetFloat(Factor, 1); }
    void OnUpdate() override;

private:
    Ref<Material> _zoomMaterial;
    float _zoomSpeed = 1;
    std::optional<InputAxes> _axes;
};

// The arrow bobs up and down.
class GuideEnemyArrow : public Component {
    REFLECTED(GuideEnemyArrow, Component)
    static void Describe(Fields<GuideEnemyArrow>& fields);

public:
    void Activate(bool isActive);  // It also shows or hides the arrow.

protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    Ref<Transform> target;   // Without one, the first child bobs.
    float amplitude = 0.5f;  // metres
    float frequency = 1;     // radians a second
    vec3 _startLocalPos{0};
    bool _active = false;
};

// The beam stretches its object along z up to the first collider. It is off at first.
class Laser3D : public Component {
    REFLECTED(Laser3D, Component)
    static void Describe(Fields<Laser3D>& fields);

public:
    void ActivateLaser(bool isActive);

protected:
    void OnUpdate() override;

private:
    float laserRange = 500;  // metres
    bool _active = false;
};

// The label shows the frame rate, five times a second.
class FPS : public Component {
    REFLECTED(FPS, Component)
    static void Describe(Fields<FPS>& fields);

public:
    // Lowers the application's frame rate a second later. The component never calls this itself.
    Task<> ConfigureFrameRate();

protected:
    void OnStart() override { StartSequence(Count()); }

private:
    Task<> Count();

    Ref<Label> t;
    float count = 0;
};

// These two components do nothing.
class NewBehaviourScript : public Component {
    REFLECTED(NewBehaviourScript, Component)
};
class AimBounds : public Component {
    REFLECTED(AimBounds, Component)
};

// Authoring tools may use this as a marker. It is no attribute of a store.
struct PreserveDirtyAttribute {};

}  // namespace game
