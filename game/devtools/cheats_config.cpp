/*
 * Registers CheatBase and CheatsConfig, and describes the config's single field, _cheats.
 */
#include "game/devtools/cheats_config.h"

#include "engine/base/register.h"

namespace game {
REGISTER(CheatBase)
REGISTER(CheatsConfig)

void CheatsConfig::Describe(Fields<CheatsConfig>& fields) { fields("_cheats", &CheatsConfig::_cheats); }

}  // namespace game
