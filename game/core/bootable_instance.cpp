/*
 * Registers BootableInstance, whose startup and release each just raise an event.
 */
#include "game/core/bootable_instance.h"

#include "engine/base/register.h"

namespace game {
REGISTER(BootableInstance)
}
