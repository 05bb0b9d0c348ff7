#pragma once
// The economy knows what a block costs, how long it takes, and from which arena on a slot is open. Its values come from
// the WallConfig, and a few of them from remote settings. A level here is always the one that is being built.
#include <array>
#include <vector>

#include "engine/base/type.h"
#include "game/wall_meta/wall_layout.h"

namespace game {

struct WallSettings;

// The base values of one level. The row's place in the table decides its level; `level` is only for the reader.
struct LevelEconomy {
    int level = 0;
    int bricks = 0;
    int money = 0;       // Coins.
    int gemsToSkip = 0;  // The price of skipping the whole time.
    int timer = 0;       // Seconds.

    static void Describe(Fields<LevelEconomy>& fields);
};

class WallEconomy : public Object {
    REFLECTED(WallEconomy, Object)
public:
    static WallEconomy& Current();

    static void SetLevels(const std::vector<LevelEconomy>& rows);
    static void ApplyRemote(const WallSettings& settings);

    // These return 0 for a level that the table lacks.
    static int BaseBricks(int level) { return At(Current()._bricks, level); }
    static int BaseSoft(int level) { return At(Current()._soft, level); }
    static int MaxGemsToSkip(int level) { return At(Current()._hard, level); }
    static int BaseSeconds(int level) { return At(Current()._seconds, level); }

    // These apply the multipliers.
    static int Bricks(int level);
    static int Soft(int level);
    static int Seconds(int level);

    // A slot costs more the higher it lies and the further it is from the gap.
    static int StarterDistance(int column);
    static float SlotFactor(int column, int row);
    static int RoundTo(float value);  // Rounds to a multiple of CostRound, and never to 0.
    static int SlotBricks(int level, int column, int row) { return RoundTo(SlotFactor(column, row) * Bricks(level)); }
    static int SlotSoft(int level, int column, int row) { return RoundTo(SlotFactor(column, row) * Soft(level)); }

    // The price falls with the time that is left, and is at least one gem while there is any.
    static int GemsToSkip(int level, double secondsLeft, double totalSeconds);
    // Returns the first arena, counted from 0, in which the slot can be started.
    static int UnlockLeague(const WallLayout& layout, int column, int row);

    float CostRowTop = 0;
    std::array<float, 5> CostDist{};  // The price factor for each distance from the gap.
    int ColumnsPerSide = 0;
    int AdjacencyNeedState = 0;  // The level that a column needs before the next one outwards can be started.
    int CostRound = 0;
    int UnlockAfterMatches = 0;
    int UnlockLeagueWindow = 0;
    int UnlockLeagueOuterBottom = 0;
    int UnlockLeagueOuterTop = 0;
    float TimerMultiplier = 0;
    float CostMultiplier = 0;
    float RvTimeFraction = 0;  // The share of the remaining time that a rewarded video removes.

private:
    static int At(const std::vector<int>& table, int level) {
        return level > 0 && level < std::ssize(table) ? table[level] : 0;
    }

    std::vector<int> _bricks{0}, _soft{0}, _hard{0}, _seconds{0};  // Indexed by level.
};

}  // namespace game
