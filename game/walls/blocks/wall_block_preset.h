#pragma once
#include "engine/content/asset.h"
#include "game/names.h"
#include "game/wall_meta/wall_materials.h"

namespace game {

// The preset describes one kind of block.
class WallBlockPreset : public Asset {
    REFLECTED(WallBlockPreset, Asset)
    static void Describe(Fields<WallBlockPreset>& fields);

public:
    WallPartStats ToStats() const {
        return {material,          hitPoints,        neighbourDamage, rifleMultiplier,
                shotgunMultiplier, rocketMultiplier, botBlindLuckCap};
    }

    WallMaterial material = WallMaterial::Wood;
    float hitPoints = 1;
    float neighbourDamage = 0;
    float rifleMultiplier = 1, shotgunMultiplier = 1, rocketMultiplier = 1;
    float botBlindLuckCap = 0;
};

}  // namespace game
