/*
 * Lists the preset's fields for the engine and condenses those that decide how much a block stands
 * into a WallPartStats. Layout and looks are left out of that record, and the values go over
 * unchanged.
 */
#include "game/walls/blocks/wall_block_preset.h"

#include "engine/base/register.h"

namespace game {

REGISTER(WallBlockPreset)
void WallBlockPreset::Describe(Fields<WallBlockPreset>& fields) {
    FIELDS(material, blockLength, cellSize, horizontalSubdivisions, rowPattern, minimumPieceLength, horizontalOffset);
    FIELDS(alternateOffset, lengthVariation, horizontalGap, endOffsetVariation, courseSpan, fillColumnWidth);
    FIELDS(heightScale, verticalOffset, thickness, depthOffset, depthVariation);
    FIELDS(bevel, overrideTint, tint, faceRegions, endRegions, endVariantTolerance);
    FIELDS(breachProfileSet, overrideBreach, breachSides, breachProfiles);
    FIELDS(hitPoints, neighbourDamage, rifleMultiplier, shotgunMultiplier, rocketMultiplier, botBlindLuckCap);
}

WallPartStats WallBlockPreset::ToStats() const {
    // Designated initialisers must follow the order in which WallPartStats declares its members.
    return {.Material = material,
            .Hp = hitPoints,
            .NeighbourDamage = neighbourDamage,
            .RifleMultiplier = rifleMultiplier,
            .ShotgunMultiplier = shotgunMultiplier,
            .RocketMultiplier = rocketMultiplier,
            .BotBlindLuckCap = botBlindLuckCap};
}

}  // namespace game
