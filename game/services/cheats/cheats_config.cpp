#include "game/services/cheats/cheats_config.h"

#include "engine/base/register.h"

namespace game {
REGISTER(CheatBase)
REGISTER(CheatsConfig)

void CheatsConfig::Describe(Fields<CheatsConfig>& fields) { FIELDS(_cheats); }

}  // namespace game
