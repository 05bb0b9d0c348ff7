/*
 * Sets the tilt about z anew in each frame from the clock's time alone, so no error builds up
 * between frames.
 */
#include "game/presentation/sway.h"

#include <numbers>

#include "engine/base/clock.h"
#include "engine/base/register.h"
#include "engine/scene/transform.h"

namespace game {

REGISTER(Sway)
void Sway::Describe(Fields<Sway>& fields) { FIELDS(_angle, _seconds); }

void Sway::OnUpdate() {
    // With the defaults, 0.5 s is a quarter turn and gives the full 4 degrees; 1.5 s gives -4.
    const double turns = Clock::Current().GetTime() / _seconds;
    GetTransform().SetLocalEulerAngles({0, 0, _angle * std::sin(2 * std::numbers::pi * turns)});
}

}  // namespace game
