#include "game/duel/fighters/unit_provider.h"

namespace game {
REGISTER(UnitProvider)
}  // namespace game
