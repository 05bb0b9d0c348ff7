#pragma once
// How strongly blocks react to hits. The wall's tuning chooses one of three feels.
#include "game/names.h"

namespace game {

struct WallImpactProfile {
    static constexpr float BrickReactionLife = 0.1f;  // seconds in which a pose blends in
    static constexpr float BrickScarDiameter = 0.45f;
    static constexpr float MetalScarDiameter = 0.48f;
    static constexpr float MetalDentDepth = 0.065f;
    static constexpr float MetalTearLife = 0.5f;  // seconds until a tearing skin drops
    static constexpr float LooseWobbleRadius = 0.6f;

    float DisplacementScale;
    float DamageSeamWidth;
    float BrickPopDepth;
    float BrickPopDegrees;
    float MetalHitDegrees;
    float LooseWobbleLife;  // in seconds
    float LooseWobbleDegrees;

    static const WallImpactProfile& Current();
};

}  // namespace game
