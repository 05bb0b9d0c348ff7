// Components of the samples that show what can be drawn: fog_of_war, plants, underwater and light_through_wall.
#include "engine/base/call.h"
#include "engine/base/clock.h"
#include "engine/base/register.h"
#include "engine/physics/physics_world.h"
#include "engine/render/camera.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/controls.h"
#include "game/walls/procedural_cutout_wall.h"

namespace game {

// A button that calls an operation of another object.
class SampleButton : public PushButton {
    REFLECTED(SampleButton, PushButton)
    static void Describe(Fields<SampleButton>& fields) { FIELDS(_whenPushed); }

protected:
    void OnStart() override {
        WhileAlive(OnPushed.Subscribe([this] { _whenPushed(); }));
    }

private:
    Call _whenPushed;
};
REGISTER(SampleButton)

// Lies over the scene, and finds what a tap on it points at.
class SampleTapArea : public Component, public IClickHandler {
    REFLECTED(SampleTapArea, Component, IClickHandler)

public:
    void OnClick(PointerEvent& event) override {
        if (const auto hit = PhysicsWorld::Current().RayCast(Camera::GetMain()->ScreenToRay(event.position)))
            OnTapped(*hit);
    }

protected:
    virtual void OnTapped(const RayHit& hit) = 0;
};
REGISTER(SampleTapArea)

// Sends somebody to the place that was tapped.
class TapToWalk : public SampleTapArea {
    REFLECTED(TapToWalk, SampleTapArea)
    static void Describe(Fields<TapToWalk>& fields) { FIELDS(_walker, _metresPerSecond); }

protected:
    void OnTapped(const RayHit& hit) override { _goal = hit.point; }
    void OnUpdate() override {
        if (!_goal || *_goal == _walker->GetPosition()) return;
        _walker->LookAt(*_goal);
        const float step = _metresPerSecond * Clock::Current().GetDelta();
        _walker->SetPosition(MoveToward(_walker->GetPosition(), *_goal, step));
    }

private:
    Ref<Transform> _walker;
    float _metresPerSecond = 4;
    std::optional<vec3> _goal;
};
REGISTER(TapToWalk)

// Cuts a hole into the wall that was tapped.
class TapToCut : public SampleTapArea {
    REFLECTED(TapToCut, SampleTapArea)

protected:
    void OnTapped(const RayHit& hit) override {
        constexpr float Radius = 0.3f;  // metres
        if (auto* wall = hit.object->GetComponent<ProceduralCutoutWall>()) wall->AddCutout(hit.point, Radius);
    }
};
REGISTER(TapToCut)

}  // namespace game
