/*
 * Registers AnimatorEventsListener, whose work is done inline in its header.
 */
#include "game/figures/animator_events_listener.h"

#include "engine/base/register.h"

namespace game {
REGISTER(AnimatorEventsListener)
}  // namespace game
