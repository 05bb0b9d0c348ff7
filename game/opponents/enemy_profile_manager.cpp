#include "game/opponents/enemy_profile_manager.h"

#include "engine/base/register.h"

namespace game {
REGISTER(EnemyProfileManager)
}  // namespace game
