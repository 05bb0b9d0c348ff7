#pragma once
#include "engine/scene/component.h"
#include "engine/space/rotation.h"

namespace engine {

// What moves in fixed steps, 50 times a second, would tremble in 60 pictures a second. This shows its object on the way
// from one step to the next, a step late. Only pictures see it there: everybody else sees it where the last step put it.
// Leaps, and what is moved once a frame, it shows as they are.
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
