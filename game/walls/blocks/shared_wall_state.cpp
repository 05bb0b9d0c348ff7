/*
 * Registers the state's type and fetches the shared instance from the current application's
 * container on each call.
 */
#include "game/walls/blocks/shared_wall_state.h"

#include "engine/application.h"
#include "engine/base/register.h"
#include "engine/scene/container.h"

namespace game {

REGISTER(SharedWallState)

SharedWallState& SharedWallState::Current() {
    return Application::Current().container->GetOrRegister<SharedWallState>();
}

}  // namespace game
