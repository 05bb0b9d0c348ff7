#pragma once
// What covers a side of the range, or the whole screen, while something behind it changes.
#include "engine/scene/component.h"
#include "engine/tween/tween.h"
#include "engine/ui/graphic.h"
#include "game/names.h"

namespace game::Legacy {

// Grows over a side while a fighter takes his place.
class HideOverlay : public Component {
    REFLECTED(HideOverlay, Component)
    static void Describe(Fields<HideOverlay>& fields);

public:
    void Activate(bool active);

private:
    float duration = 0.3f;  // seconds
    Tween _scaling;
};

// Darkens the screen around a change of view, and keeps fingers from what is below.
class Fade : public Component {
    REFLECTED(Fade, Component)
    static void Describe(Fields<Fade>& fields);

public:
    void Activate(bool on);

private:
    Ref<Graphic> _transitOverlay;
    Tween _fading;
};

}  // namespace game::Legacy
