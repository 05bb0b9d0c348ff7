/*
 * Picks one of three fixed sets of reaction values by the tuning's current feel, with Crisp for
 * whatever isn't Heavy or DustLight. The reference stays valid, as the sets are static.
 */
#include "game/walls/damage/wall_impact_profile.h"

#include "game/wall_meta/wall_tuning.h"

namespace game {

const WallImpactProfile& WallImpactProfile::Current() {
    static constexpr WallImpactProfile Crisp{1, 0.05f, 0.16f, 12, 16, 0.5f, 1.5f};
    static constexpr WallImpactProfile Heavy{1.5f, 0.06f, 0.2f, 15, 18, 0.6f, 2};
    static constexpr WallImpactProfile DustLight{1, 0.04f, 0.12f, 10, 14, 0.4f, 1};
    const WallFeelVariant feel = WallTuning::Current().Feel;
    return feel == WallFeelVariant::Heavy ? Heavy : feel == WallFeelVariant::DustLight ? DustLight : Crisp;
}

}  // namespace game
