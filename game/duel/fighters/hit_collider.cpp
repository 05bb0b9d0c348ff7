#include "game/duel/fighters/hit_collider.h"

#include "engine/base/register.h"

namespace game::Legacy {

REGISTER(HitCollider)

}  // namespace game::Legacy
