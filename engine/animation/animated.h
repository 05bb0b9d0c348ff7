#pragma once
#include <string>
#include <vector>

#include "engine/animation/animation.h"
#include "engine/scene/component.h"

namespace engine {

class Clock;

// What plays animations on the object that it sits on: once a frame it poses, and when everything is posed it tells
// what its animations passed.
class Animated : public Component {
    REFLECTED(Animated, Component)
    static void Describe(Fields<Animated>& fields);

public:
    bool isUnscaled = false;  // goes on while the game's time is stopped
    float speed = 1;

    // Poses as if so much time had passed.
    virtual void Advance(float seconds) = 0;

protected:
    void OnEnable() override;
    void OnDisable() override;

    // Notes the events of an animation after one time and up to another, counted from its start over all its turns. One
    // that begins has -1 behind it.
    void Pass(const Animation& animation, double from, double to);

private:
    friend class Animations;
    void TellEvents();

    std::vector<AnimationEvent> _passed;
};

// All that is animated at present, in the order in which it became active.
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
