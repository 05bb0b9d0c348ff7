#pragma once
#include "engine/scene/component.h"
#include "engine/space/rotation.h"

namespace engine {

// An object that moves in 50 fixed steps a second would jitter at 60 frames a second. This component draws its object
// between the last two steps. Only the renderer sees that position; all other code sees the position of the last step.
// Jumps, and movements that are made once a frame, are not smoothed.
class SmoothMotion : public Component {
    REFLECTED(SmoothMotion, Component)
protected:
    void OnEnable() override;
    void OnFixedUpdate() override;
    void OnUpdate() override;

private:
    struct Place {
        vec3 position{0};
        quat rotation{NoRotation};
        bool operator==(const Place&) const = default;
    };
    Place Read() const;
    void Write(const Place& place) const;
    bool IsLeap() const;
    Task<> Show();

    Place _from, _to;  // before and after the last steps
    int _steps = 0;    // of this frame; of the last one that had any, once it is updated
    bool _hasStepped = false;
    double _stepTime = 0;
};

}  // namespace engine
