#include "game/walls/blocks/wall_block_preset.h"

#include "engine/base/register.h"

namespace game {

REGISTER(WallBlockPreset)
void WallBlockPreset::Describe(Fields<WallBlockPreset>& fields) {
    FIELDS(material, hitPoints, neighbourDamage, rifleMultiplier, shotgunMultiplier, rocketMultiplier, botBlindLuckCap);
}

}  // namespace game
