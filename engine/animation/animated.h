#pragma once
#include <string>
#include <vector>

#include "engine/animation/animation.h"
#include "engine/scene/component.h"

namespace engine {

class Clock;

// The base of the components that play animations on their object. Once a frame each of them poses its object, and when
// all objects are posed, it raises the animation events that it has passed.
class Animated : public Component {
    REFLECTED(Animated, Component)
    static void Describe(Fields<Animated>& fields);

public:
    bool isUnscaled = false;  // The animation goes on while the game's time is stopped.
    float speed = 1;

    // Moves the animation on by this time and poses the object.
    virtual void Advance(float seconds) = 0;

protected:
    void OnEnable() override;
    void OnDisable() override;

    // Collects the events between two moments of an animation, the first of them excluded. Both count from the start of
    // its first loop. An animation that has just begun passes -1 as `from`, so that an event at 0 is raised too.
    void Pass(const Animation& animation, double from, double to);

private:
    friend class Animations;
    void TellEvents();

    std::vector<AnimationEvent> _passed;
};

// The enabled `Animated` components of a run, in the order in which they were enabled.
class Animations {
public:
    explicit Animations(const Clock& clock) : _clock(clock) {}
    void Update();  // once a frame

private:
    friend class Animated;

    const Clock& _clock;
    std::vector<Ref<Animated>> _running;
};

}  // namespace engine
