#pragma once
// Makes the opponent's wall. He gets as many points as the player's wall has, and some more, and spends them one by one
// under the player's own rules: each point raises one slot by one level.
#include "engine/base/object.h"
#include "game/names.h"
#include "game/wall_meta/wall_build_state.h"

namespace engine {
class RandomStream;
}

namespace game {

class WallLayout;

class WallBotBuilder : public Object {
    REFLECTED(WallBotBuilder, Object)
public:
    // Matches count from 1. In the first ones the opponent has the starter wall.
    static WallBuildState Create(const WallLayout& layout, const WallBuildState& player, int32_t league, int32_t match,
                                 RandomStream& rnd);

    // These describe the wall that was made last.
    static int32_t LastPoints() { return Current()._lastPoints; }
    static bool LastBoosted() { return Current()._lastBoosted; }
    static int32_t LastMatch() { return Current()._lastMatch; }

    static bool IsBoostedMatch(int32_t match);
    // The chance that a point goes to a new slot when it could also raise a built one.
    static float ExpandChance(int32_t builtNew);
    static bool CanBuild(const WallLayout& layout, const WallBuildState& state, int32_t league, int32_t column,
                         int32_t row);

    static int32_t PlayerPoints(const WallBuildState& state);  // the sum of its levels
    static int32_t BuiltCount(const WallBuildState& state);
    static int32_t MinSize(const WallBuildState& player);  // So many slots are built before any is raised.
    static int32_t Points(const WallBuildState& player, bool boosted);

private:
    static WallBotBuilder& Current();

    int32_t _lastPoints = 0;
    bool _lastBoosted = false;
    int32_t _lastMatch = 0;
};

}  // namespace game
