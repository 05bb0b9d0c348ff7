/*
 * Notes the game time when it is enabled and releases itself once its delay has passed.
 */
#include "game/presentation/effects/vfx_instance.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/base/register.h"

namespace game {

REGISTER(VFXInstance)
void VFXInstance::Describe(Fields<VFXInstance>& fields) { FIELDS(delay); }

void VFXInstance::OnEnable() { _time = Clock::Current().GetTime(); }

void VFXInstance::OnUpdate() {
    const Clock& clock = Clock::Current();
    // The limit is at least one frame's delta: a delay of 0 with a delta of 0.02 still needs more
    // than 0.02 s.
    if (clock.GetTime() - _time > std::max(delay, clock.GetDelta())) Release();
}

}  // namespace game
