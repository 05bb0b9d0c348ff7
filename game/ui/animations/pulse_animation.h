#pragma once
// Widgets that breathe, to draw the player's eye.
#include "engine/scene/component.h"
#include "engine/tween/tween.h"
#include "game/names.h"

namespace game {

// Grows and shrinks forever, also while the game's time stands still.
class PulseAnimation : public Component {
    REFLECTED(PulseAnimation, Component)
    static void Describe(Fields<PulseAnimation>& fields);

public:
    virtual void Play() { StartPulse(); }
    void Stop();
    void StartPulse();

protected:
    void OnEnable() override;

    Tween _pulseTween;
    float _duration = 0.6f;  // from one size to the other, in seconds

private:
    float _minScale = 0.9f, _maxScale = 1.1f;
    bool _playOnEnamle = false;
};

// Pops up from nothing before.
class PulseWithShowAnimation : public PulseAnimation {
    REFLECTED(PulseWithShowAnimation, PulseAnimation)
    static void Describe(Fields<PulseWithShowAnimation>& fields);

public:
    void Play() override;

private:
    float _appearDuration = 0.35f;
};

}  // namespace game
